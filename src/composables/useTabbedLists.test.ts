import { expect, test } from 'vitest'
import { nextTick, ref, shallowRef } from 'vue'
import { useTabbedLists } from './useTabbedLists'

test('the current tab stays while others come and go; when it goes itself, the first shows', async () => {
  const asked: string[] = []
  const tabNamed = (title: string) => ({
    title,
    list: { rows: shallowRef([]), refresh: async () => void asked.push(title) },
  })
  const [all, queue, done] = [tabNamed('全部'), tabNamed('排队中'), tabNamed('已完成')]
  const hasQueue = ref(false)
  const hasDone = ref(true)
  const { current, tab } = useTabbedLists(() => [
    all,
    ...(hasQueue.value ? [queue] : []),
    ...(hasDone.value ? [done] : []),
  ])

  current.value = 1
  await nextTick()
  hasQueue.value = true
  await nextTick()
  expect([current.value, tab.value.title, asked]).toEqual([2, '已完成', ['全部', '已完成']])

  hasDone.value = false
  await nextTick()
  expect([current.value, tab.value.title]).toEqual([0, '全部'])
  hasDone.value = true
  await nextTick()
  expect(tab.value.title).toBe('全部')
})

test('a first page that is on its way isn’t asked for again, nor one that came back empty where that stays', async () => {
  const asked: string[] = []
  const tabNamed = (title: string) => ({
    title,
    list: { rows: ref([]), loading: ref(true), loaded: ref(false), refresh: async () => void asked.push(title) },
  })
  const [first, second] = [tabNamed('全部'), tabNamed('待开始')]
  second.list.loading.value = false
  const { current } = useTabbedLists([first, second], { emptyStays: true })
  for (const index of [1, 0, 1]) {
    current.value = index
    await nextTick()
    second.list.loaded.value = true
  }
  expect(asked).toEqual(['待开始'])
})
