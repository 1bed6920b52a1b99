import type { Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { createApp } from './core/app'
import { createBackend } from './core/backend'
import type { Sessions } from './core/sessions'
import { attachSockets } from './core/socket'
import './routes'
import { fillTown } from './samples'
import { samplePassword } from './world/accounts'
import { personNamed } from './world/people'
import { notices, sampleUpdates, updates, welcomeNotice } from './world/updates'

/** Vite opens the town anew after each change of its code; whoever was signed in stays so. */
const kept = globalThis as { pelluSessions?: Sessions }

/** Whom to be, to see a buyer's, a leader's and a seller's day. */
const sampleNames = ['林小满', '团长阿柚', '蓝莓松饼', '小熊掌柜', '云朵贩卖机', '青柠汽水']

/** What the card beside the app shows. */
export type TownCard = ReturnType<ReturnType<typeof openTown>['card']>

/** Opens the town on the development server's port and says who one can be in it. */
export function openTown(httpServer: Server, changed: () => void) {
  const print = (line: string) => {
    console.log(line)
    changed()
  }
  const backend = createBackend({ print, sessions: kept.pelluSessions })
  const { db, sessions, sms } = backend
  kept.pelluSessions = sessions
  fillTown(db)
  attachSockets(backend, httpServer)

  // Greets whoever starts the app, but not the tools that open it for a picture.
  if (process.env.npm_lifecycle_event === 'start') db(notices).add(welcomeNotice)
  const update = sampleUpdates[process.env.PELLU_UPDATE ?? '']
  if (update) db(updates).add(update)

  const samples = sampleNames.map((name) => ({ name, phone: personNamed(db, name).phone }))
  const lines = samples.map(({ phone, name }) => `  ${phone}  ${name}`)
  console.log(['', `  可登录的账号（密码 ${samplePassword}）`, ...lines, ''].join('\n'))
  return {
    answer: getRequestListener(createApp(backend).fetch, { overrideGlobalObjects: false }),
    card: () => ({ people: samples, password: samplePassword, messages: sms.latest(4) }),
  }
}
