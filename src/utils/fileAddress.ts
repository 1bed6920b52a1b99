/** Stored files come as plain addresses, or as records that name theirs in one of several fields. */
export type StoredFile = string | { filePath?: string; url?: string; path?: string; src?: string }

export const fileAddress = (file: StoredFile | null | undefined) =>
  typeof file === 'string' ? file : file?.filePath || file?.url || file?.path || file?.src || ''

/** The last part of an address, without what a server adds behind it. */
export const nameInAddress = (address: string) =>
  address
    .replace(/[?#].*/, '')
    .split('/')
    .pop()!

/** No field tells a video from a picture; its file's name does. */
export const isVideoFile = (file: StoredFile | null | undefined) =>
  /\.(mp4|m4v|mov|webm|3gp)([?#]|$)/i.test(fileAddress(file))

/** Tells files apart: every upload has a name of its own, while the server adds sizes to the addresses. */
export const namesOf = (files: readonly StoredFile[] | null | undefined) =>
  (files ?? []).map((file) => nameInAddress(fileAddress(file))).join()
