import type { Id } from '@/utils/sameId'
import { path } from './queryString'
import { uploadFile } from './upload'

/** Creates goods from a filled-in template. */
export const importDataGrouponGoodsMaster = (grouponId: Id, filePath: string) =>
  uploadFile({
    url: `/v1/system/grouponGoodsMaster/importData/${path(grouponId)}`,
    filePath,
    timeout: 60000,
  })

/** Where `downloadFile` finds the template. */
export const downloadTemplateGrouponGoodsMaster = '/v1/system/grouponGoodsMaster/downloadTemplate'
