// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { h } from 'vue'
import { openLayer } from './layer'

test('what was given up before it could open stays away', async () => {
  const layer = () => h('p', 'late')
  expect(await openLayer(layer, {}, AbortSignal.abort())).toBeUndefined()
  expect(document.body.textContent).toBe('')
})
