import { serveStatic } from '@hono/node-server/serve-static'
import { compress } from 'hono/compress'
import type { createApp } from './app'

/** The production build, as a good web host serves it: hashed files for ever, the page itself always fresh. */
export function serveBuild(app: ReturnType<typeof createApp>, folder: string) {
  app.get(
    '*',
    compress(),
    serveStatic({
      root: folder,
      onFound: (path, context) =>
        context.header(
          'Cache-Control',
          /[\\/]assets[\\/]/.test(path)
            ? 'public, max-age=31536000, immutable'
            : path.endsWith('.html')
              ? 'no-cache'
              : 'public, max-age=3600',
        ),
    }),
  )
}
