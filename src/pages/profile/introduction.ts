import { cutText } from '@/utils/cutText'

export const maxLines = 4
export const maxLength = 100

/** What may be typed: no empty lines. A blank at the end of a line stays, since the next word may follow it. */
export const tidyIntroduction = (text: string) =>
  cutText(text.replace(/\r\n?/g, '\n').replace(/^[ \t]*\n/gm, ''), maxLength)

export const countLines = (text: string) => text.split('\n').length

export const firstLines = (text: string) => text.split('\n').slice(0, maxLines).join('\n')

/** What is kept: every line trimmed, none of them empty. */
export const finishIntroduction = (text: string) =>
  firstLines(
    tidyIntroduction(text)
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean)
      .join('\n'),
  )
