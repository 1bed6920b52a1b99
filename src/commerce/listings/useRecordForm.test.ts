// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { askDialog } from '@/platform/messages'
import { useRecordForm } from './useRecordForm'

vi.mock('@/platform/messages')
vi.mock('@/composables/useKeptWriting', () => ({ useKeptWriting: () => ({ takeBack: async () => undefined }) }))
vi.mock('@/platform/page', () => ({
  usePage: () => ({ address: '/pages/EditStore/index', isOnTop: () => true }),
  onPageRetry: () => {},
}))

const pick = ({ title = '', notice = '' }) => ({ title, notice })

/** A form over a record that others change, too. */
async function open(server = { title: 'A', notice: '周五开售' }) {
  let edit: ReturnType<typeof useRecordForm<typeof server>>
  createApp({
    setup() {
      edit = useRecordForm(1, { pick, read: async () => ({ ...server }) })
      return () => null
    },
  }).mount(document.createElement('div'))
  await vi.waitFor(() => expect(edit.form.value).toBeDefined())
  const save = (answer = async () => {}, arrived?: Promise<void>) =>
    edit.send(async ({ title, notice }) => {
      await arrived
      Object.assign(server, { title, notice: notice.trim() })
      return answer()
    })
  return { server, form: edit!.form.value!, save }
}

test('whoever would erase the lines of somebody else is asked first, and nobody because of their own', async () => {
  const { server, form, save } = await open()
  form.notice = '周五开售，限购两份 '
  await save()
  form.notice += '，可自提'
  await save()
  expect(askDialog).not.toHaveBeenCalled()

  server.notice = '改到周六'
  form.title = 'B'
  await save()
  expect(server).toEqual({ title: 'B', notice: '改到周六' })

  form.notice = '周五见'
  for (const confirm of [false, true]) vi.mocked(askDialog).mockResolvedValueOnce({ confirm, value: '' })
  await expect(save()).rejects.toBeDefined()
  expect(askDialog).toHaveBeenCalledWith(expect.objectContaining({ text: '该内容刚被他人修改，仍要覆盖吗？' }))
  expect(server.notice).toBe('改到周六')
  await save()
  expect(server.notice).toBe('周五见')
})

test('what was changed back after a lost answer is changed back on the server, too', async () => {
  const { server, form, save } = await open()
  form.title = 'B'
  await expect(save(() => Promise.reject(502))).rejects.toBe(502)
  form.title = 'A'
  await save()
  expect(server.title).toBe('A')
})

test('whoever leaves a slow save and opens the form again finds their own words, and is not asked about them', async () => {
  const { server, form, save } = await open()
  form.notice = '改到周六'
  let arrive = () => {}
  const saving = save(undefined, new Promise((resolve) => (arrive = resolve)))
  const opening = open(server)
  await new Promise((resolve) => setTimeout(resolve))
  arrive()
  await saving
  const again = await opening
  expect(again.form.notice).toBe('改到周六')
  vi.mocked(askDialog).mockClear()
  again.form.notice = '改到周日'
  await again.save()
  expect(askDialog).not.toHaveBeenCalled()
})
