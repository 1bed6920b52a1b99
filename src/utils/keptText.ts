/** Older iPhones cut a text in the middle of an emoji. */
export const withoutHalves = (text: string) => text.replace(/\p{Surrogate}/gu, '')

/**
 * A line of text as the server keeps it: without halves of emoji, and without signs that would turn the words after it
 * around. They come with what is pasted, such as numbers from the phone's contacts.
 */
export const keptText = (typed: string) =>
  withoutHalves(typed)
    .replace(/[\u202A-\u202E\u2066-\u2069]/g, '')
    .trim()
