import type { Component } from 'vue'
import type { Motion, PageRoute } from '@/platform/page'

export const entryPage = '/pages/home/index'

export const tabPages = ['/pages/home/index', '/pages/group/index', '/pages/message/index', '/pages/profile/index']

/** Every page of the app with its title, below "/pages/". */
const titles: Record<string, string> = {
  // App foundation and sign-in
  'login/index': '',
  'login/MobileLogin': '',
  'login/SetPassword': '',
  'Channel/index': '',
  'Channel/Interest': '',

  // Home feed, posts and articles
  'home/index': '',
  'HomeSearch/HomeSearch': '',
  'SearchResults/index': '搜索结果',
  'release/release': '',
  'release/circle': '',
  'article/article': '',
  'article/video': '',
  'ArticleDraft/index': '文章草稿中心',

  // Messaging and notifications
  'message/index': '',
  'message/chat': '',
  'message/ChatSettings': '',
  'message/group-chat': '',
  'message/GroupChatSettings': '',
  'message/GroupMembers': '',
  'message/GroupQRCode': '',
  'message/EditGroupName': '',
  'message/EditGroupNotice': '',
  'message/LikeCollectNotice': '',
  'message/FollowNotice': '',
  'message/CommentAtNotice': '',

  // Group-buy setup
  'group/index': '',
  'group/FlatGroupMore': '更多',
  'group/CreateTags': '创建',
  'group/SearchGroup': '',
  'group/SearchGroupResults': '拼团搜索结果',
  'group/GroupTypeSelection': '',
  'group/CopyGroup': '',
  'group/draftbox': '',
  'StartGroup/index': '',
  'GroupCommodity/index': '',
  'GroupCommodity/ImportGroupData': '',
  'GroupCommodity/EditProduct': '',
  'GroupCommodity/Specification': '',
  'GroupCommodity/EditCategory': '',
  'GroupCommodity/BatchPage': '',
  'GroupCommodity/ArrivalStatus': '',
  'GroupSetting/index': '拼团设置',
  'GroupSetting/GroupManagement': '拼团管理员',
  'GroupSetting/PriorityPersonnel': '优先购买人员',
  'GroupSetting/AddPriorityPersonnel': '添加优先购买人员',
  'GroupSetting/GiftItems': '赠品商品',

  // Group-buy purchase
  'GroupOrderdetails/index': '拼团商品详情',
  'GroupOrderdetails/AssistanceList': '助力排行榜',
  'ShoppingCart/index': '购物车',
  'OrderSettlement/index': '确认订单',

  // Group-buy orders, transfers and stockpile
  'OrderDetails/index': '订单详情',
  'OrderTransfer/index': '转单好友列表',
  'OrderTransferReceipt/index': '接收转单页面',
  'MyHoarding/index': '我的囤货',
  'MyHoarding/StockpileDetails': '排发详情',
  'MyGroupPage/index': '拼团个人主页',
  'MyGroupPage/SaveGroupBuy': '收藏的拼团',
  'GroupAllOrders/index': '拼团全部订单',
  'ShippingAddress/index': '收获地址',
  'ShippingAddress/AddAddress': '新增地址',

  // Group-buy leader management and dispatch
  'ViewOrder/index': '拼团详情',
  'EditGrop/index': '编辑拼团',
  'sirdarHoarding/index': '团长囤货管理',
  'sirdarHoarding/StockpileDetails': '团长囤货管理',
  'ShippingTemplate/index': '选择邮费模板',
  'ShippingTemplate/AddTemplate': '添加邮费模板',
  'MergeOrders/index': '合并订单',
  'BatchOrderTransfer/index': '批量转单',
  'LogisticsDetail/index': '物流信息',
  'DataOverview/index': '数据概览',

  // Price-adjusted group-buys and the schedule
  'gPriceAdjustedGoods/index': '调价拼团商品管理',
  'gPriceAdjustedGoods/BatchPage': '批量管理',
  'gPriceAdjustedGoods/EditSplitBoxes': '编辑分盒',
  'gPriceAdjustedGoods/EditAdjustedProduct': '编辑商品',
  'gPriceAdjustedGoods/GroupSettings': '拼团设置',
  'GroupSchedule/index': '排表',

  // Stall setup and products
  'CreateStall/index': '创建摊位',
  'CreateStall/StallFrom': '创建摊位',
  'CreateStall/CopyStall': '复制摊位',
  'CreateStall/draftbox': '摊位草稿箱',
  'EditStall/index': '编辑摊位',
  'Products/index': '制品管理',
  'Products/EditCategory': '摆摊编辑分类',
  'Products/EditProduct': '编辑制品',
  'Products/Specification': '制品规格',
  'Products/ImportGroupData': '制品导入数据',
  'Products/BatchPage': '批量修改制品',
  'StallSettings/index': '摊位设置',
  'StallSettings/StallAdminSettings': '摊位管理员设置',
  'StallSettings/GiftItems': '选择赠品',

  // Stall trading
  'Setupstall/index': '',
  'SearchStall/index': '摆摊搜索',
  'SearchStall/SearchGroupResults': '摆摊搜索结果界面',
  'StallAllOrders/index': '摆摊全部订单',
  'StallOrderdetails/index': '摊位详情',
  'StallPurchaseProcess/index': '下单流程',
  'StallManageQueues/index': '管理排号',
  'StallScanVerify/index': '扫码核销',
  'StallConfirmOrder/index': '摆摊确认订单',
  'StallCenter/index': '摆摊个人中心',
  'StallCenter/SaveStallBuy': '摆摊收藏列表',
  'StallCenter/ShareQrcode': '摊位分享',
  'StallDataOvcer/index': '摆摊数据概览',
  'ManageStall/index': '管理摊位',
  'StallOrderDetail/index': '摊位订单详情',
  'StallQueueDetails/index': '个人排队详情',

  // Societies, circles and activities
  'Societies/Societies': '发现社团',
  'Societies/SocietiesHome': '',
  'Societies/CreateTeam': '',
  'Societies/DiscoverSocieties': '发现社团',
  'Societies/PostEvent': '',
  'circle/circle': '圈子',
  'circle/DiscoverCircle': '发现圈子',
  'circle/SearchCircle': '搜索圈子',
  'circle/HomeCircle': '圈子',
  'circle/CreatedCircle': '',
  'circle/PublishArticle': '',
  'Activity/Activity': '',
  'AnimeExpo/AnimeExpo': '',
  'AnimeExpoDetail/AnimeExpoDetail': '',

  // Profile, account, wallet and rewards
  'profile/index': '个人中心',
  'profile/ViewDetails': '查看资料',
  'profile/PersonalQRCode': '个人二维码',
  'profile/FollowFansList': '',
  'profile/EditProfile': '',
  'Level/MemberLevel': '团员等级',
  'Level/LeaderLevel': '团长等级',
  'Setting/index': '设置',
  'Setting/InvitationCode': '邀请码填写',
  'Setting/AccountSecurity': '账号与安全',
  'Setting/IdentityVerify': '身份验证',
  'Setting/ChangePhone': '更换手机号',
  'Setting/BindPhone': '绑定手机号',
  'Setting/SetPassword': '设置密码',
  'Setting/Blacklist': '黑名单',
  'Setting/AboutPellu': '关于Pellu',
  'policy/index': '',
  'ExternalWebView/index': '关于Pellu',
  'WebView/index': 'webView',
  'Feedback/index': '意见反馈',
  'Report/index': '选择举报原因',
  'ContactService/index': '联系我们',
  'RealNameVerification/index': '实名认证',
  'GroupTutorial/index': '拼团教程',
  'Wallet/index': '钱包',
  'Wallet/Balance': '余额',
  'Wallet/PaymentMethods': '收款方式',
  'Wallet/Withdraw': '提现',
  'Wallet/Faq': '常见问题',
  'Wallet/FaqDetail': '常见问题',
  'Wallet/Statement': '流水明细',
  'Wallet/BillDetail': '提现信息',
  'Coupon/index': '优惠券',
  'Coupon/historyCoupon': '历史优惠券',
  'Coupon/Newcomer': '新人优惠券',
  'CheckIn/index': '我的签到',
  'CheckIn/ReceiveRecord': '领取记录',
  'Thrusting/index': '抽送',
  'Thrusting/Detail': '抽送详情',
  'Thrusting/Create': '发起抽送',

  // Personal store setup and catalogue
  'CreateStore/index': '创建店铺',
  'CreateStore/draftbox': '店铺草稿箱',
  'EditStore/index': '店铺编辑',
  'StoreProducts/index': '店铺商品',
  'StoreProducts/GroupSettings': '店铺设置',
  'StoreProducts/EditCategory': '商品分类修改',
  'StoreProducts/BatchPage': '商品批量操作',
  'StoreProducts/ImportGroupData': '店铺导入',
  'StoreProducts/EditProduct': '编辑商品',
  'StoreProducts/Specification': '编辑商品规格',
  'StoreProducts/StoreManagement': '店铺管理员设置',
  'StoreBackend/index': '店铺后台',
  'StoreBackend/SaveStore': '收藏店铺',
  'StoreShippingFees/index': '店铺运费模板管理',
  'StoreShippingFees/AddTemplate': '店铺运费模板添加',

  // Personal store trading
  'StoreManagement/index': '店铺后台管理',
  'StoreManagement/OrderFilter': '筛选搜索',
  'StoreManagement/TransferAudit': '转单审核',
  'StoreManagement/StoreData': '店铺数据',
  'StoreOrderdetails/index': '店铺详情',
  'StoreSettlement/index': '店铺订单确认',
  'StoreOrders/index': '店铺订单详情',
  'StoreOrders/Delivery': '发货方式',
  'StoreAllOrder/index': '店铺全部订单',
  'StoreOrderTransfer/index': '店铺转单',

  // Interfaces

  // Algorithms

  // Edge cases worth testing

  // Left to the implementer
}

const still: Motion = { animation: 'none', duration: 0 }
const zoom: Motion = { animation: 'zoom-out', duration: 260 }
const slide: Motion = { animation: 'slide-in-right', duration: 260 }
const sliding = ['/pages/article/article', '/pages/article/video']

type Loader = () => Promise<{ default: Component }>

const loaders = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', '!./pages/**/components/**'])

/** Stands in for a page whose area is not built yet. */
const loadPlainPage: Loader = () => import('./components/PlainPage.vue')

const loaderOf = (path: string): Loader => (loaders[`.${path}.vue`] as Loader | undefined) ?? loadPlainPage

export const routes: ReadonlyMap<string, PageRoute> = new Map(
  Object.entries(titles).map(([name, title]) => {
    const path = `/pages/${name}`
    const tab = tabPages.includes(path)
    const motion = tab ? still : sliding.includes(path) ? slide : zoom
    return [path, { path, title, tab, motion, load: async () => (await loaderOf(path)()).default }]
  }),
)
