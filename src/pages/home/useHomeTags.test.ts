import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { useUserStore } from '@/stores/user'
import { useHomeTags } from './useHomeTags'

const server = vi.hoisted(() => ({
  saved: null as string | null,
  down: false,
  /** Calls for the default tags, of which the first ones fail. */
  asked: 0,
  failures: 0,
  writes: [] as string[],
  /** What the next writes wait for on their way. */
  delays: [] as Promise<unknown>[],
  toasts: [] as string[],
}))
const defaults = vi.hoisted(() =>
  Array.from({ length: 12 }, (_, index) => ({ id: index + 1, name: `标签${index + 1}` })),
)

vi.mock('@/api/tag', () => ({
  selectTag: async () => {
    if (++server.asked <= server.failures) throw new Error('offline')
    return { data: defaults }
  },
}))
vi.mock('@/api/userHome', () => ({
  getUserTag: async () => {
    if (server.down) throw new Error('offline')
    return { data: server.saved }
  },
  setUserTag: async (tag: string) => {
    await server.delays.shift()
    server.writes.push(tag)
  },
}))
vi.mock('@/platform/messages', () => ({ toast: (text: string) => void server.toasts.push(text) }))

const saved = (...ids: (number | string | null)[]) =>
  JSON.stringify({ tag: JSON.stringify(ids.map((id) => ({ name: id ? `标签${id}` : '推荐', id }))) })
const idsWritten = () => server.writes.map((text) => (JSON.parse(text) as { id: unknown }[]).map((tag) => tag.id))

beforeEach(() => {
  setActivePinia(createPinia())
  useUserStore().setUserInfo({ id: 1, phone: '1' })
  Object.assign(server, { saved: null, down: false, asked: 0, failures: 0, writes: [], delays: [], toasts: [] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

describe('the home tags', () => {
  it('start with five default tags for a new user and save exactly those', async () => {
    const { load } = useHomeTags()
    await load()
    expect(server.writes).toEqual([
      '[{"name":"推荐","id":null},' + [1, 2, 3, 4, 5].map((id) => `{"name":"标签${id}","id":${id}}`).join(',') + ']',
    ])
  })

  it('keep the saved order and drop repeats, whatever kind the ids are', async () => {
    server.saved = saved(null, '9', 3, 9)
    const { load, tabs } = useHomeTags()
    await load()
    expect(tabs.value.map((tab) => tab.id)).toEqual([null, '9', 3])
    expect(server.writes).toEqual([])
  })

  it.each([
    ['default', { failures: 1 }],
    ['saved', { down: true }],
  ])('come with a later call when the %s ones failed, and are not asked for again', async (_, fault) => {
    Object.assign(server, { saved: saved(null, 9), ...fault })
    const { load, tabs } = useHomeTags()
    await Promise.all([load(), load()])
    expect([tabs.value.length, server.asked]).toEqual([1, 1])
    server.down = false
    await load()
    const { asked } = server
    await load()
    expect(tabs.value.map((tab) => tab.id)).toEqual([null, 9])
    expect(server.asked).toBe(asked)
  })

  it('never overwrite tags that could not be read', async () => {
    server.saved = saved(null, 9, 8)
    server.down = true
    const { load, add, tabs } = useHomeTags()
    await load()
    await add({ id: 1, name: '标签1' })
    expect(tabs.value).toHaveLength(2)
    expect(server.writes).toEqual([])
    server.down = false
    await add({ id: 2, name: '标签2' })
    expect(idsWritten()).toEqual([[null, 1, 9, 8, 2]])
  })

  it('replace a saved text that nobody can read only when the user changes something', async () => {
    server.saved = '{'
    const { load, add } = useHomeTags()
    await load()
    expect(server.writes).toEqual([])
    await add({ id: 2, name: '标签2' })
    expect(idsWritten()).toEqual([[null, 2]])
  })

  it('end on the server as they stand here, however slowly an earlier change travels', async () => {
    server.saved = saved(null, 1, 2, 3)
    const { load, remove } = useHomeTags()
    await load()
    server.delays = [new Promise((resolve) => setTimeout(resolve, 20))]
    await Promise.all([remove(1), remove(2)])
    expect(idsWritten().pop()).toEqual([null, 3])
  })

  it('refuse a sixteenth tab and a tag that is there', async () => {
    server.saved = saved(null, ...Array.from({ length: 14 }, (_, index) => index + 1))
    const { load, add } = useHomeTags()
    await load()
    await add({ id: 3, name: '标签3' })
    await add({ id: 99, name: '新' })
    expect(server.toasts).toEqual(['标签已存在', '最多只能添加15个标签'])
  })
})
