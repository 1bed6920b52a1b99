/**
 * A line of text as the server keeps it: without halves of emoji, and without signs that would turn the words after it
 * around. They come with what is pasted, such as numbers from the phone's contacts.
 */
export const keptText = (typed: string) => typed.replace(/\p{Surrogate}|[\u202A-\u202E\u2066-\u2069]/gu, '').trim()
