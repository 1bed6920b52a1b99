import { expect, test } from 'vitest'
import { ref } from 'vue'
import { TransportError, transportCodes } from '@/platform/http'
import { createAdder } from './createAdder'

/** A list of one row, behind a line that is cut. */
function cutList() {
  const there = [{ id: 1 }]
  let isCut = true
  const rows = ref([...there])
  const list = {
    rows,
    finished: ref(true),
    rest: async () => {},
    renew: async () => !isCut && Boolean((rows.value = [...there])),
  }
  const lose = (): never => {
    throw new TransportError(transportCodes.interrupted, 'no answer')
  }
  const create = async () => {
    if (isCut) lose()
    const row = { id: there.length + 1 }
    there.push(row)
    return row
  }
  const createUnheard = async () => {
    there.push({ id: there.length + 1 })
    return lose()
  }
  return { list, create, createUnheard, mend: () => (isCut = false) }
}

test('what was copied after an addition that never arrived isn’t taken for it', async () => {
  const { list, create, mend } = cutList()
  const make = createAdder<{ id: number }>()
  await expect(make(list, create, 'add')).rejects.toThrow('no answer')
  mend()
  expect(await make(list, create, 'copy')).toEqual({ id: 2 })
  expect(await make(list, create, 'add')).toEqual({ id: 3 })
})

test('what was added without an answer is found by the next tap, unless it shows by then', async () => {
  for (const isShown of [false, true]) {
    const { list, create, createUnheard, mend } = cutList()
    const make = createAdder<{ id: number }>()
    await expect(make(list, createUnheard)).rejects.toThrow('no answer')
    mend()
    if (isShown) await list.renew()
    expect(await make(list, create)).toEqual({ id: isShown ? 3 : 2 })
  }
})
