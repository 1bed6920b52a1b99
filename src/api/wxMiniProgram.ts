import { post } from './client'

/** Answers a link that opens the page in the mini-program. */
export const generateUrlLink = (page: { path: string; query: string; type: '1' }) =>
  post<string>('wxMiniProgram/generateUrlLink', page)
