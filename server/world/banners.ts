import type { SystemBannerConfig } from '../../src/api/systemBannerConfig'

const guide = `<h3>第一次逛漫展？</h3><p>带好水、充电宝和折叠袋，先看地图再出发。</p><p>找摊位请搜<a data-type="page" data-address="/pages/HomeSearch/HomeSearch">摊主的名字</a>。</p>`

const picture = (number: number) => `/app/pictures/banner-0${number}.webp`

/** For the home tab, the stall square and the group-buy tab: each kind at least once. */
export const banners: SystemBannerConfig[][] = [
  [
    { filePath: picture(1), name: '漫展出行指南', bannerType: 0, bannerWebStr: guide },
    { filePath: picture(2), name: '社区规范', bannerType: 1, bannerUrl: '/pages/policy/index?type=12' },
    {
      filePath: picture(3),
      name: '夏日创作企划',
      bannerType: 2,
      bannerWebStr: `<h3>夏日创作企划</h3><p>带上标签 #夏日 发布作品，每周选出十幅登上首页。</p><p><a data-type="page" data-address="/pages/release/release" data-params='{"type":"image","Entrance":"RE_MEN"}'>现在就去发布</a></p>`,
    },
    { filePath: picture(9), name: '新人优惠券', bannerType: 1, bannerUrl: '/pages/Coupon/Newcomer' },
  ],
  [
    {
      filePath: picture(4),
      name: '怎样逛摊',
      bannerType: 0,
      bannerWebStr: '<h3>三步逛摊</h3><p>选摊位，线上下单，现场出示核销码。</p>',
    },
    { filePath: picture(5), name: '逛摊下单须知', bannerType: 1, bannerUrl: '/pages/policy/index?type=11' },
    {
      filePath: picture(6),
      name: '摊主招募',
      bannerType: 2,
      bannerWebStr: '<h3>摊主招募</h3><p>完成实名认证，就能开自己的摊位。</p>',
    },
  ],
  [
    {
      filePath: picture(7),
      name: '拼团新手课',
      bannerType: 0,
      bannerWebStr: '<h3>拼团新手课</h3><p>看公告、看截团时间、看到货方式，三看再下单。</p>',
    },
    { filePath: picture(8), name: '参与拼团须知', bannerType: 1, bannerUrl: '/pages/policy/index?type=3' },
    {
      filePath: picture(2),
      name: '团长工具箱',
      bannerType: 2,
      bannerWebStr: '<h3>团长工具箱</h3><p>表格导入、批量标记、提醒排发，开团更轻松。</p>',
    },
  ],
]
