import { expect, test } from 'vitest'
import { ref } from 'vue'
import { TransportError, transportCodes } from '@/platform/http'
import { createAdder } from './createAdder'

test('what was copied after an addition that never arrived isn’t taken for it', async () => {
  const there = [{ id: 1 }]
  let isCut = true
  const rows = ref([...there])
  const list = {
    rows,
    finished: ref(true),
    rest: async () => {},
    renew: async () => !isCut && Boolean((rows.value = [...there])),
  }
  const make = createAdder<{ id: number }>()
  const create = async () => {
    if (isCut) throw new TransportError(transportCodes.interrupted, 'no answer')
    const row = { id: there.length + 1 }
    there.push(row)
    return row
  }
  await expect(make(list, create, 'add')).rejects.toThrow('no answer')
  isCut = false
  expect(await make(list, create, 'copy')).toEqual({ id: 2 })
  expect(await make(list, create, 'add')).toEqual({ id: 3 })
})
