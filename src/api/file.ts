import { post } from './client'

/** The full-size picture's address: a text, or the first of these fields that is filled. */
export type OriginFile =
  string | { filePath?: string; originFilePath?: string; originPath?: string; url?: string; path?: string } | null

export const selectOriginFile = (file: { fileGzipPath: string }) => post<OriginFile>('file/selectOriginFile', file)
