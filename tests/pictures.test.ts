import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('every picture that the app names is there: a missing one would only leave a gap', () => {
  const files = (readdirSync('src', { recursive: true }) as string[]).filter((file) =>
    /(?<!\.test)\.(ts|vue)$/.test(file),
  )
  const named = files.flatMap((file) => readFileSync(`src/${file}`, 'utf8').match(/\/static\/[\w./-]+\.\w+/g) ?? [])
  expect(named.length).toBeGreaterThan(100)
  expect(named.filter((picture) => !existsSync(`public${picture}`))).toEqual([])
})
