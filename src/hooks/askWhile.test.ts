import { expect, test } from 'vitest'
import { openDialog } from '@/platform/messages'
import { askWhile } from './askWhile'

test('what makes no sense any more is not even asked', async () => {
  const answer = askWhile(() => false, { text: '仍要覆盖吗？' })
  expect(openDialog.value).toBeUndefined()
  expect(await answer).toMatchObject({ confirm: false, dismissed: true })
})
