/** A sentence to show. What browsers, plugins, codes and our own checks say is for the log, and in English. */
export const isForUsers = (text: unknown): text is string => typeof text === 'string' && /\p{Script=Han}/u.test(text)
