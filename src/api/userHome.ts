import { post } from './client'

/** A JSON text of `{ tag }`, whose `tag` is the text that `setUserTag` stored; nothing for a new user. */
export const getUserTag = () => post<string | null>('userHome/getUserTag')
/** The home page's tag tabs as JSON text. */
export const setUserTag = (tag: string) => post('userHome/setUserTag', { tag })
