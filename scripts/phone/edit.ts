import { readFileSync, writeFileSync } from 'node:fs'

type Change = (content: string) => string

/** Every change replaces what an earlier run has written: a phone project outlives many builds. */
export const edit = (path: string, ...changes: Change[]) =>
  writeFileSync(
    path,
    changes.reduce((content, change) => change(content), readFileSync(path, 'utf8')),
  )

export const replace =
  (place: RegExp, text: string | ((found: string) => string)): Change =>
  (content) => {
    if (!place.test(content)) throw new Error(`The shell's template has changed: ${place} is not there`)
    return content.replace(place, text as string)
  }

export const addAfter =
  (place: string, text: string): Change =>
  (content) =>
    content.includes(text) ? content : replace(new RegExp(place), `$&${text}`)(content)
