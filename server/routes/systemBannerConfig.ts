import type { SystemBannerConfig } from '../../src/api/systemBannerConfig'
import { anyone, ok, route, whole } from '../core'
import { banners } from '../world/banners'

route('systemBannerConfig/getAllBanners', anyone, ({ body }) =>
  ok<SystemBannerConfig[]>(banners[whole(body.bannerLocation ?? 0, { name: '位置', most: 2 })]!),
)
