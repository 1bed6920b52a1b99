import type { Server } from 'node:http'
import type { Plugin } from 'vite'
import type { openTown } from './development'

/** Answers the app's calls inside the development server, on its own port. */
export function localBackend(): Plugin {
  return {
    name: 'local-backend',
    apply: 'serve',
    configureServer(vite) {
      const httpServer = vite.httpServer as Server | null
      if (!httpServer) return
      let town: Promise<ReturnType<typeof openTown>>
      const showCard = async (viewer: Pick<typeof vite.ws, 'send'> = vite.ws) =>
        viewer.send('pellu:town', (await town).card())

      // Loaded through Vite rather than with its configuration, which keeps every other command quick.
      httpServer.once('listening', () => {
        town = vite.ssrLoadModule('/server/development.ts').then((module) => module.openTown(httpServer, showCard))
        town.catch((error) => vite.config.logger.error(String(error.stack)))
      })
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(app|map)\//.test(request.url ?? '')) return next()
        try {
          const { answer } = await town
          await answer(request, response)
        } catch (error) {
          next(error)
        }
      })
      vite.ws.on('pellu:town', (_, viewer) => void showCard(viewer))
      vite.watcher.on('change', (file) => {
        if (/[\\/]server[\\/].*(?<!\.test)\.ts$/.test(file)) void vite.restart()
      })
    },
    transformIndexHtml: () => [
      { tag: 'script', attrs: { type: 'module', src: '/server/developerCard.ts' }, injectTo: 'body' },
    ],
  }
}
