import type { SystemNotice } from '../../src/api/systemNotice'
import type { SystemUpdateRecord } from '../../src/api/systemUpdateRecord'
import { table } from '../core/table'

/** Both start empty, so that a test meets a notice or an update only when it asks for one. The last row counts. */
export const notices = table<SystemNotice>('notices')
export const updates = table<SystemUpdateRecord & { id: number }>('updates')

export const welcomeNotice = {
  id: 1,
  content:
    '<p>欢迎来到 <b>Pellu</b>！这里的每个人、每条动态都住在您的电脑里，放心点、放心发。</p><p>周末逛漫展，记得带好水和充电宝。</p>',
}

const sampleUpdate = (file: string, forceUpdate = 0) => ({
  version: '1.3.0',
  androidUrl: `/app/packages/${file}`,
  iosUrl: `/app/packages/${file}`,
  content: '<p>1. 首页加载更快了</p><p>2. 聊天支持断线续传</p><p>3. 修复了几处小问题</p>',
  forceUpdate,
})

/** What the development server offers when `PELLU_UPDATE` names one of them. */
export const sampleUpdates: Record<string, ReturnType<typeof sampleUpdate> | undefined> = {
  hot: sampleUpdate('pellu-1.3.0.wgt'),
  forced: sampleUpdate('pellu-1.3.0.wgt', 1),
  forged: sampleUpdate('pellu-forged.wgt'),
  apk: sampleUpdate('pellu-1.3.0.apk'),
  page: sampleUpdate('download.html'),
}
