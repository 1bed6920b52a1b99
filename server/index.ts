import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import { createApp } from './core/app'
import { createBackend, type BackendOptions } from './core/backend'
import { attachSockets } from './core/socket'
import { serveBuild } from './core/staticFiles'
import './routes'
import { fillTown } from './samples'

interface ServerOptions extends Pick<BackendOptions, 'world'> {
  /** 0 takes any free port. */
  port?: number
  /** The built app, to be served beside the API. */
  staticDir?: string
  quiet?: boolean
}

/** A backend of its own on a port of its own; tests start as many as they need. */
export async function startServer({ port = 0, world, staticDir, quiet }: ServerOptions = {}) {
  const backend = createBackend({ world, print: quiet ? undefined : console.log })
  fillTown(backend.db)
  const app = createApp(backend)
  if (staticDir) serveBuild(app, staticDir)
  // The usual five seconds pass unnoticed on a busy machine: a client would write into a line that was just closed.
  const keepAliveTimeout = 10 * 60_000
  const server = createServer({ keepAliveTimeout }, getRequestListener(app.fetch, { overrideGlobalObjects: false }))
  const sockets = attachSockets(backend, server)
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, resolve))
  const address = server.address() as AddressInfo

  return {
    ...backend,
    url: `http://localhost:${address.port}`,
    port: address.port,
    cutSockets: sockets.cut,
    async close() {
      sockets.close()
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}

export type RunningServer = Awaited<ReturnType<typeof startServer>>
