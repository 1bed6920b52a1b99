import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { declareOnAndroid } from '../../scripts/phone/android.ts'
import { declareOnIos } from '../../scripts/phone/ios.ts'

let folder: string
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'phone-'))))
afterEach(() => rmSync(folder, { recursive: true }))

function unpack(template: string) {
  const target = join(folder, template)
  mkdirSync(target)
  execFileSync('tar', ['xzf', `node_modules/@capacitor/cli/assets/${template}.tar.gz`, '-C', target])
  return target
}

const filesOf = (project: string) =>
  Object.fromEntries(
    (readdirSync(project, { recursive: true }) as string[])
      .filter((path) => statSync(join(project, path)).isFile())
      .map((path) => [path, readFileSync(join(project, path), 'latin1')]),
  )

test('an Android project that is declared again stays as it is', () => {
  const project = unpack('android-template')
  declareOnAndroid(project)
  const files = filesOf(project)
  declareOnAndroid(project)
  expect(filesOf(project)).toEqual(files)
})

test('an iPhone project forgets that it was tried with a backend on the desk', () => {
  const project = unpack('ios-pods-template')
  declareOnIos(project, false)
  const files = filesOf(project)
  declareOnIos(project, true)
  expect(filesOf(project)).not.toEqual(files)
  declareOnIos(project, false)
  expect(filesOf(project)).toEqual(files)
})
