import { beforeEach, expect, test, vi } from 'vitest'
import { config } from '@/config'
import { shareToWechat } from '@/platform/sharing'
import { shareWays } from './shareWays'

vi.mock('@/platform/sharing', () => ({ shareToWechat: vi.fn() }))
beforeEach(() => void vi.mocked(shareToWechat).mockReset())

const url = '/pages/article/article?id=12&name=%E6%BC%AB%E5%B1%95'

test.each([
  ['https://pellu.example', `https://pellu.example/#${url}`],
  ['https://pellu.example/app/?from=card', `https://pellu.example/app/?from=card#${url}`],
  ['https://pellu.example/#download', 'https://pellu.example/#download'],
])('a card leads from %s to its page', async (site, address) => {
  vi.spyOn(config.appInfo, 'OfficialWebsite', 'get').mockReturnValue(site)
  const { wechat, moments } = shareWays({ type: 'article', url }, { title: '返图' })
  await Promise.all([wechat(), moments()])
  expect(vi.mocked(shareToWechat).mock.calls.map(([card]) => card)).toMatchObject([{ address }, { address }])
})
