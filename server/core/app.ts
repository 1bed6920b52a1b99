import { setTimeout as wait } from 'node:timers/promises'
import type { HttpBindings } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono, type Context, type MiddlewareHandler } from 'hono'
import { cors } from 'hono/cors'
import { people, type Person } from '../world/people'
import { originOutside, withOrigin, withoutOrigin } from './addresses'
import { Refusal, refuse, TokenRefused, type Answer } from './answer'
import type { Backend } from './backend'
import { faultAnswer } from './faults'
import { createRepeats } from './repeats'
import { anyone, apiRoot, routes, signedIn, type Call, type Route } from './route'
import type { Session } from './sessions'

type Env = { Bindings: HttpBindings; Variables: { sent: unknown; session?: Session } }

/** A little more than the largest video, so that the upload itself can say what is too large. */
const largestBody = 110 * 1024 * 1024
/** Of a body that is remembered for tests: a few videos would fill the memory. */
const largestKept = 1024 * 1024

/** The HTTP half of a server. */
export function createApp(backend: Backend) {
  const app = new Hono<Env>()
  app.use(
    cors({
      origin: '*',
      allowMethods: ['GET', 'POST', 'DELETE'],
      allowHeaders: ['Authorization', 'Content-Type'],
      exposeHeaders: ['Content-Length', 'Content-Disposition', 'X-Package-Signature'],
    }),
  )
  const repeats = createRepeats()
  const receive: MiddlewareHandler<Env> = async (context, next) => {
    const path = actionOf(context.req.path)
    // A video on a slow line takes longer than its token lives. The answer still comes behind the body: a sender who is cut
    // off hears none.
    const session = backend.sessions.of(tokenOf(context))
    context.set('session', session)
    const { body, stored, size } = await readBody(context)
    context.set('sent', stored)
    const call = JSON.stringify([context.req.url, tokenOf(context), body])
    const first = repeats.take(call)
    if (first) return first
    if (!path.startsWith('/app/pictures/')) {
      const kept = size > largestKept ? undefined : body
      backend.requests.record({
        method: context.req.method,
        path,
        body: kept,
        userId: session?.userId,
        headers: context.req.header(),
      })
    }
    const fault = backend.faults.take(path)
    if (fault?.delay) await wait(fault.delay)
    await fault?.until
    if (fault?.drop === true) return breakLine(context.env)
    const answer = fault && faultAnswer(fault)
    if (answer) return answer
    await next()
    if (fault?.drop === 'answer') context.res = breakLine(context.env)
    if (!fault?.unheard) return
    const { socket } = context.env.incoming
    // Over a fresh line the browser tells the app. What was uploaded looks alike, whatever it was.
    if (socket.bytesWritten && !isUpload(context)) repeats.keep(call, context.res.clone())
    socket.destroy()
  }
  app.use('/app/*', receive)
  app.use('/map/*', receive)

  for (const route of routes) app.on(route.method, route.path, (context) => answerCall(backend, route, context))

  app.all('/app/*', (context) => {
    const call = `${context.req.method} ${actionOf(context.req.path)}`
    backend.unknownCalls.push(call)
    backend.print(`接口未实现: ${call}`)
    return Response.json(refuse('接口未实现'))
  })
  app.onError((error) => {
    if (error instanceof TokenRefused) return refuseToken(backend)
    if (error instanceof Refusal) return Response.json(refuse(error.message))
    console.error(error)
    return Response.json(refuse('服务器内部错误'), { status: 500 })
  })
  return app
}

/** Behind the head of an answer, so that no browser sends the call again by itself. */
function breakLine({ outgoing }: HttpBindings) {
  outgoing.writeHead(200, { 'Content-Length': 1 })
  outgoing.flushHeaders()
  outgoing.socket?.destroySoon()
  return RESPONSE_ALREADY_SENT
}

const actionOf = (path: string) => (path.startsWith(apiRoot) ? path.slice(apiRoot.length) : path)

const tokenOf = (context: Context) => /^Bearer (.+)$/.exec(context.req.header('Authorization') ?? '')?.[1] ?? ''

const originOf = ({ req }: Context) => originOutside(new URL(req.url).origin, req.header('X-Forwarded-Proto'))

const isUpload = ({ req }: Context) => Boolean(req.header('Content-Type')?.startsWith('multipart/form-data'))

/** The body as it was sent, for tests, and as the rows keep it. */
async function readBody(context: Context): Promise<{ body?: unknown; stored?: unknown; size: number }> {
  const { req } = context
  let size = 0
  if (req.method === 'GET') return { size }
  const tooLarge = new Refusal('文件过大')
  if (Number(req.header('Content-Length')) > largestBody) throw tooLarge
  // Not every body says how large it is. The rest is read for the sake of the answer: a sender who is cut off hears none.
  const counted = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, passed) {
      size += part.length
      if (size <= largestBody) passed.enqueue(part)
    },
  })
  const sent = new Response(req.raw.body?.pipeThrough(counted), {
    headers: { 'Content-Type': req.header('Content-Type') ?? '' },
  })
  const read = isUpload(context) ? sent.formData().then((form) => Object.fromEntries(form)) : sent.json()
  const body: unknown = await read.catch(() => undefined)
  if (size > largestBody) throw tooLarge
  return { body, stored: isUpload(context) ? body : withoutOrigin(body, originOf(context)), size }
}

async function answerCall(backend: Backend, { access, handler }: Route, context: Context<Env>) {
  const token = tokenOf(context)
  const session = context.get('session')
  const user = backend.db(people).find(session?.userId)
  const sent = context.get('sent')
  const origin = originOf(context)
  const call = {
    ...backend,
    params: context.req.param(),
    query: context.req.query(),
    body: isRecord(sent) ? sent : {},
    sent,
    request: context.req.raw,
    origin,
    session: session as Session,
    /** A guest is welcome, but a dead token must be renewed first: else its owner would be shown a guest's view. */
    get user() {
      if (!user && token) throw new TokenRefused()
      return user as Person
    },
  } satisfies Call
  if (access !== anyone && !user) throw new TokenRefused()
  if (access === signedIn && !user?.phone) return refusal(403, '请先绑定手机号')
  const answer = await handler(call)
  return answer instanceof Response ? answer : json(withOrigin(JSON.stringify(answer), origin))
}

const json = (text: string) => new Response(text, { headers: { 'Content-Type': 'application/json; charset=utf-8' } })

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const refusal = (status: number, message: string, code: Answer['code'] = status) =>
  Response.json(refuse(message, code), { status })

function refuseToken({ faults }: Backend) {
  const message = '登录状态已失效'
  switch (faults.tokenRefusal()) {
    case 'http401':
      return refusal(401, message)
    case 'http403':
      return refusal(403, message)
    case 'code401':
      return refusal(200, message, 401)
    case 'code403text':
      return refusal(200, message, '403')
  }
}
