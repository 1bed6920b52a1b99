import type { Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { createApp } from './core/app'
import { createBackend } from './core/backend'
import { attachSockets } from './core/socket'
import './routes'
import { samplePassword } from './world/accounts'
import { people } from './world/people'

/** Opens the town on the development server's port and says who one can be in it. */
export function openTown(httpServer: Server) {
  const backend = createBackend({ print: console.log })
  attachSockets(backend, httpServer)
  const samples = backend.db(people).all().slice(0, 3)
  console.log(
    [
      '',
      `  可登录的账号（密码 ${samplePassword}）`,
      ...samples.map(({ phone, name }) => `  ${phone}  ${name}`),
      '',
    ].join('\n'),
  )
  return getRequestListener(createApp(backend).fetch, { overrideGlobalObjects: false })
}
