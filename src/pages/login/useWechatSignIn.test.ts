import { expect, test, vi } from 'vitest'
import { openDialog, toastText } from '@/platform/messages'
import { signInWithWechat } from '@/platform/wechatSignIn'
import { useWechatSignIn } from './useWechatSignIn'

vi.mock('@/platform/wechatSignIn', () => ({ signInProviders: async () => ['weixin'], signInWithWechat: vi.fn() }))

test('understands the codes of a phone’s shell, which are texts', async () => {
  const useNumber = vi.fn()
  const { signIn } = useWechatSignIn(useNumber)

  vi.mocked(signInWithWechat).mockRejectedValueOnce({ code: '-2', message: 'ERR_USER' })
  await signIn()
  expect(toastText.value).toBe('已取消微信授权')

  vi.mocked(signInWithWechat).mockRejectedValueOnce({ code: '-8', message: 'ERR_APP' })
  await signIn()
  expect(openDialog.value?.title).toBe('无法使用微信登录')
  openDialog.value?.answer({ confirm: true, value: '' })
  await vi.waitFor(() => expect(useNumber).toHaveBeenCalled())
})
