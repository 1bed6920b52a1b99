// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { askDialog, askText, chooseAction, confirmDialog, openDialog, toast } from '.'
import MessageLayer from './MessageLayer.vue'

document.body.innerHTML = '<button id="opener"></button><input /><div id="layer"></div>'
createApp(MessageLayer).mount('#layer')
const opener = document.querySelector<HTMLElement>('#opener')!
const question = () => document.querySelector<HTMLElement>('[role=dialog]')!

it.each([
  ['dialog', () => confirmDialog('确定要删除此动态？')],
  ['action sheet', () => chooseAction({ items: ['举报'] })],
])('gives the focus to an open %s itself, and back to where it was', async (_, ask) => {
  opener.focus()
  const answer = ask()
  await nextTick()
  expect(document.activeElement).toBe(question())
  question().querySelector('button')!.click()
  await answer
  await vi.waitFor(() => expect(document.activeElement).toBe(opener))
})

it('gives the focus back also when one question has led to another', async () => {
  opener.focus()
  const removing = chooseAction({ items: ['删除'] }).then(() => confirmDialog('确定删除吗'))
  await nextTick()
  const choice = document.querySelector<HTMLElement>('.choice')!
  choice.focus()
  choice.click()
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain('确定删除吗'))
  openDialog.value!.answer({ confirm: true, value: '' })
  await removing
  await vi.waitFor(() => expect(document.activeElement).toBe(opener))
})

it('leaves a phone’s text field without the focus, which would bring its keyboard back', async () => {
  vi.stubGlobal('__PHONE__', true)
  document.querySelector('input')!.focus()
  const answer = confirmDialog('是否保存草稿文件')
  await nextTick()
  openDialog.value!.answer({ confirm: true, value: '' })
  await answer
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull())
  expect(document.activeElement).toBe(document.body)
  vi.unstubAllGlobals()
})

it('leaves a question unanswered by a tap beside it, where both answers do something, but not by a double tap', async () => {
  const tapBeside = () => document.querySelector<HTMLElement>('.dialog-mask')!.click()
  const settled = () => vi.waitFor(() => expect(document.querySelector('.just-asked')).toBeNull())
  const leaving = askDialog({ text: '是否保存草稿文件', closesBeside: true })
  await nextTick()
  tapBeside()
  expect(openDialog.value).toBeDefined()
  await settled()
  question().click()
  expect(openDialog.value).toBeDefined()
  tapBeside()
  expect(await leaving).toMatchObject({ confirm: false, dismissed: true })

  const deleting = confirmDialog('确定要删除此动态？')
  await vi.waitFor(() => expect(openDialog.value?.text).toContain('删除'))
  await settled()
  tapBeside()
  expect(openDialog.value).toBeDefined()
  openDialog.value!.answer({ confirm: true, value: '' })
  await deleting
})

it('takes the text as it stands in the field, also the word that the keyboard still underlines', async () => {
  const answer = askText('填写名称分类')
  await nextTick()
  const field = question().querySelector('input')!
  field.dispatchEvent(new Event('compositionstart'))
  field.value = '徽章'
  field.dispatchEvent(new Event('input'))
  question().dispatchEvent(new Event('submit', { cancelable: true }))
  expect(await answer).toBe('徽章')
})

it('says a toast once, within an element that screen readers know already', async () => {
  const place = document.querySelector('[role=status]')!
  expect(place.textContent).toBe('')
  toast('已复制')
  await nextTick()
  expect(place.textContent).toBe('已复制')
})
