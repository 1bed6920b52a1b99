// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, ref } from 'vue'
import { appShown } from '@/platform/app'
import { storage } from '@/platform/storage'
import { getAccessToken } from '@/stores/session'
import { myId } from '@/stores/user'
import { refreshUserInfo } from '@/utils/signIn'
import { useKeptWriting } from './useKeptWriting'

vi.mock('@/stores/session')
vi.mock('@/stores/user')
vi.mock('@/utils/signIn')

function signIn(user: string) {
  vi.mocked(myId).mockReturnValue(user)
  vi.mocked(getAccessToken).mockReturnValue(user)
}

function open(key: string, text = '', read = () => text, lasts = false) {
  let found: Promise<string | undefined> | undefined
  const app = createApp({
    setup() {
      const writing = useKeptWriting(key, read, () => {}, { lasts })
      found = writing.takeBack()
      return () => null
    },
  })
  app.mount(document.createElement('div'))
  return { found, close: () => app.unmount() }
}

test('only who wrote it finds it again, only where they wrote it, and only once', async () => {
  signIn('ming')
  const page = open('post/1', '明天见')
  signIn('')
  page.close()

  signIn('lan')
  expect(await open('post/1').found).toBeUndefined()
  signIn('ming')
  expect(await open('post/2').found).toBeUndefined()
  expect(await open('post/1').found).toBe('明天见')
  expect(await open('post/1').found).toBeUndefined()
})

test('what somebody else’s sign-in closes stays its writer’s', async () => {
  signIn('ming')
  const page = open('post/1', '明天见')
  signIn('lan')
  page.close()
  signIn('ming')
  expect(await open('post/1').found).toBe('明天见')
})

test('while the app is hidden the disk has what is written by now, and nothing once that is out', () => {
  signIn('ming')
  const text = ref('一张')
  const page = open('post/1', '', () => text.value, true)
  const onDisk = () => storage.get<{ writing: string }[]>('unfinished_writings')?.map(({ writing }) => writing)
  expect(onDisk()).toBeUndefined()
  appShown.value = false
  expect(onDisk()).toEqual(['一张'])
  text.value = '两张'
  expect(onDisk()).toEqual(['两张'])
  text.value = ''
  expect(onDisk()).toEqual([])
  appShown.value = true
  page.close()
})

test('what is closed while signed in is gone', async () => {
  signIn('ming')
  open('post/1', '算了').close()
  expect(await open('post/1').found).toBeUndefined()
})

test('a guest finds their words again, also when the first look after the sign-in was too short', async () => {
  signIn('')
  open('post/1', '明天见').close()
  const page = open('post/1')
  expect(await page.found).toBe('明天见')
  open('post/1', '明天见').close()

  vi.mocked(getAccessToken).mockReturnValue('ming')
  vi.mocked(refreshUserInfo).mockImplementation(async () => signIn('ming') as never)
  const short = open('post/1')
  short.close()
  expect(await short.found).toBeUndefined()
  expect(await open('post/1').found).toBe('明天见')
})
