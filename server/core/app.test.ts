import { io } from 'socket.io-client'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

const withoutPhone = 30

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

test.each([
  ['region/list', 'a guest', undefined, 200],
  ['region/list', 'a stale token that nobody asks about', 'stale', 200],
  ['user/getUserInfo', 'a guest', undefined, 401],
  ['user/getUserInfo', 'an account without a phone', withoutPhone, 200],
  ['wallet/getByUserId', 'an account without a phone', withoutPhone, 403],
  ['wallet/getByUserId', 'a full account', 1, 200],
])('%s for %s', async (path, _who, as, status) => {
  expect((await call(server, path, {}, as)).status).toBe(status)
})

test('a file is taken whose token ends on its way', async () => {
  const { accessToken } = server.sessions.signIn(1)
  const boundary = 'part'
  const body = new ReadableStream({
    async start(stream) {
      const write = (text: string) => stream.enqueue(new TextEncoder().encode(text))
      write(`--${boundary}\r\nContent-Disposition: form-data; name="file"; filename="a.png"\r\n`)
      write('Content-Type: image/png\r\n\r\nfirst half')
      // The server has seen the head by then.
      await vi.waitFor(() => expect(looked).toHaveBeenCalledWith(accessToken))
      server.sessions.endAccess()
      write(`second half\r\n--${boundary}--\r\n`)
      stream.close()
    },
  })
  const looked = vi.spyOn(server.sessions, 'of')
  const answer = await fetch(`${server.url}/app/v1/system/file/upload/0`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': `multipart/form-data; boundary=${boundary}` },
    body,
    duplex: 'half',
  } as RequestInit)
  looked.mockRestore()
  expect(await answer.json()).toMatchObject({ success: true })
})

test('behind a proxy that speaks HTTPS, the addresses of pictures do so too', async () => {
  const ask = async (headers: HeadersInit) => {
    const answer = await fetch(`${server.url}/app/v1/system/article/selectArticleByLike`, { method: 'POST', headers })
    return (await answer.json()).data[0].coverImgUrl as string
  }
  expect(await ask({})).toMatch(`${server.url}/app/pictures/`)
  for (const spoken of ['https', 'wss']) {
    expect(await ask({ 'X-Forwarded-Proto': spoken })).toMatch(`${server.url.replace('http', 'https')}/app/pictures/`)
  }
})

test('an unknown call is refused and remembered', async () => {
  expect(await call(server, 'article/paint/7', {})).toMatchObject({ success: false, code: 400, message: '接口未实现' })
  expect(server.unknownCalls).toEqual(['POST article/paint/7'])
})

test('a fault hits as many calls as it says, ids behind the action included', async () => {
  server.faults.add({ path: 'systemContentConfig/getOne', times: 2, success: false, message: '稍后再试' })
  const answers = [1, 2, 3].map((type) => () => call(server, `systemContentConfig/getOne/${type}`))
  const seen = []
  for (const ask of answers) seen.push((await ask()).success)
  expect(seen).toEqual([false, false, true])
})

test('two servers in one process know nothing of each other', async () => {
  const other = await startServer({ quiet: true })
  await call(server, 'userOperate/attention/20', undefined, 1)
  const followed = async (one: RunningServer) =>
    (await call(one, 'user/getOtherUserInfo/20', undefined, 1)).data.operateAttention
  expect([await followed(server), await followed(other)]).toEqual([true, false])
  await other.close()
})

test('sockets open for good tokens only and receive what is pushed to their person', async () => {
  const connect = (token: string) =>
    io(server.url, { path: '/app/socket.io', transports: ['websocket'], query: { token }, forceNew: true })
  const [mine, theirs, bad] = [server.sessions.signIn(1), server.sessions.signIn(2), { accessToken: 'no' }].map(
    ({ accessToken }) => connect(accessToken),
  ) as [ReturnType<typeof io>, ReturnType<typeof io>, ReturnType<typeof io>]
  const event = (socket: typeof mine, name: string) => new Promise<unknown>((resolve) => socket.on(name, resolve))

  expect(await event(bad, 'connect_error')).toMatchObject({ message: '登录状态已失效' })
  await Promise.all([mine, theirs].map((socket) => socket.connected || event(socket, 'connect')))
  const received: unknown[] = []
  theirs.on('greeting', (payload) => received.push(payload))
  const greeting = event(mine, 'greeting')
  server.push(2, 'other', {})
  server.push(1, 'greeting', { picture: '/app/pictures/avatar-01.webp' })
  expect(await greeting).toEqual({ picture: `${server.url}/app/pictures/avatar-01.webp` })
  expect(received).toEqual([])
  for (const socket of [mine, theirs, bad]) socket.close()
})

test('a call that the browser repeats because nothing came back is done once; whoever tries again is heard', async () => {
  const { accessToken } = server.sessions.signIn(1)
  const feedback = (content: string) =>
    call(server, 'feedbackInformation/insert', { type: 1, content, fileUrl: '[]' }, accessToken).catch(
      () => 'no answer',
    )
  const sent = () => server.requests.of('feedbackInformation/insert').length
  // Only a line that has served before is trusted to be there.
  await feedback('first')

  server.faults.add({ path: 'feedbackInformation/insert', unheard: true })
  expect(await feedback('twice')).toBe('no answer')
  expect(await feedback('twice')).toMatchObject({ success: true })
  expect(sent()).toBe(2)

  server.faults.add({ path: 'feedbackInformation/insert', drop: 'answer' })
  expect(await feedback('again')).toBe('no answer')
  expect(await feedback('again')).toMatchObject({ success: true })
  expect(sent()).toBe(4)
})

test('what is too large is refused, also where it doesn’t say how large it is, and no large body is kept', async () => {
  const megabyte = new Uint8Array(1024 * 1024).fill(32)
  const send = async (count: number) => {
    const body = new ReadableStream<Uint8Array>({
      pull: (stream) => (count-- > 0 ? stream.enqueue(megabyte) : stream.close()),
    })
    const request = { method: 'POST', body, duplex: 'half' }
    return (await fetch(`${server.url}/app/v1/system/region/list`, request)).json()
  }
  expect(await send(111)).toMatchObject({ success: false, message: '文件过大' })
  expect(await send(2)).toMatchObject({ success: true })

  const headers = { Authorization: `Bearer ${server.sessions.signIn(1).accessToken}` }
  const form = new FormData()
  form.append('file', new File([megabyte, megabyte], 'a.png'))
  await fetch(`${server.url}/app/v1/system/file/upload`, { method: 'POST', headers, body: form })
  await call(server, 'feedbackInformation/insert', { content: 'a'.repeat(megabyte.length) }, 1)
  expect(server.requests.slice(-2).map(({ path, body }) => [path, body])).toEqual([
    ['file/upload', undefined],
    ['feedbackInformation/insert', undefined],
  ])
})
