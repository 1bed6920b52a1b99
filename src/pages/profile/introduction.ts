export const maxLines = 4
export const maxLength = 100

/** What may be typed: no blanks at the end of a line, no empty lines, nothing before the first word. */
export const tidyIntroduction = (text: string) =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/[ \t]+\n/g, '\n')
    .replace(/\n{2,}/g, '\n')
    .replace(/^\n+/, '')
    .slice(0, maxLength)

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
