/** What sets a page apart from the others. */
interface PageFacts {
  title?: string
  /** A page of the tab bar: entered by switching, kept alive. */
  tab?: boolean
  /** Slides in from the right, unless the card that opens it asks for another motion. */
  slides?: boolean
  /** What shows while it is on its way. */
  background?: string
  /** A swipe from the screen's edge doesn't close it. */
  staysOnSwipe?: boolean
  /**
   * Makes no sense signed out: an expired login leads to the sign-in page at once. So does a guest's first call, unsent,
   * where the page loads only what is the user's own.
   */
  needsLogin?: boolean | 'to load'
  /** People share it: a command on the clipboard may open it. Anyone can forge one, so no other page opens this way. */
  shareable?: boolean
}

/** Every page of the app, below "/pages/". */
const rows = {
  // App foundation and sign-in
  'login/index': {},
  'login/MobileLogin': {},
  'login/SetPassword': {},
  'Channel/index': {},
  'Channel/Interest': {},

  // Home feed, posts and articles
  'home/index': { tab: true },
  'HomeSearch/HomeSearch': {},
  'SearchResults/index': { title: '搜索结果' },
  'release/release': { needsLogin: true },
  'release/circle': {},
  'article/article': { slides: true, shareable: true },
  'article/video': { background: '#1a1a1a', shareable: true },
  'ArticleDraft/index': { title: '文章草稿中心' },

  // Messaging and notifications
  'message/index': { tab: true, needsLogin: 'to load' },
  'message/chat': {},
  'message/ChatSettings': {},
  'message/group-chat': {},
  'message/GroupChatSettings': {},
  'message/GroupMembers': {},
  'message/GroupQRCode': {},
  'message/EditGroupName': {},
  'message/EditGroupNotice': {},
  'message/LikeCollectNotice': {},
  'message/FollowNotice': {},
  'message/CommentAtNotice': {},

  // Group-buy setup
  'group/index': { tab: true },
  'group/FlatGroupMore': { title: '更多' },
  'group/CreateTags': { title: '创建' },
  'group/SearchGroup': {},
  'group/SearchGroupResults': { title: '拼团搜索结果' },
  'group/GroupTypeSelection': { needsLogin: true },
  'group/CopyGroup': {},
  'group/draftbox': {},
  'StartGroup/index': {},
  'GroupCommodity/index': {},
  'GroupCommodity/ImportGroupData': {},
  'GroupCommodity/EditProduct': {},
  'GroupCommodity/Specification': {},
  'GroupCommodity/EditCategory': {},
  'GroupCommodity/BatchPage': {},
  'GroupCommodity/ArrivalStatus': {},
  'GroupSetting/index': { title: '拼团设置' },
  'GroupSetting/GroupManagement': { title: '拼团管理员' },
  'GroupSetting/PriorityPersonnel': { title: '优先购买人员' },
  'GroupSetting/AddPriorityPersonnel': { title: '添加优先购买人员' },
  'GroupSetting/GiftItems': { title: '赠品商品' },

  // Group-buy purchase
  'GroupOrderdetails/index': { title: '拼团商品详情', shareable: true },
  'GroupOrderdetails/AssistanceList': { title: '助力排行榜' },
  'ShoppingCart/index': { title: '购物车', needsLogin: 'to load' },
  'OrderSettlement/index': { title: '确认订单' },

  // Group-buy orders, transfers and stockpile
  'OrderDetails/index': { title: '订单详情' },
  'OrderTransfer/index': { title: '转单好友列表' },
  'OrderTransferReceipt/index': { title: '接收转单页面' },
  'MyHoarding/index': { title: '我的囤货' },
  'MyHoarding/StockpileDetails': { title: '排发详情' },
  'MyGroupPage/index': { title: '拼团个人主页' },
  'MyGroupPage/SaveGroupBuy': { title: '收藏的拼团' },
  'GroupAllOrders/index': { title: '拼团全部订单' },
  'ShippingAddress/index': { title: '收获地址' },
  'ShippingAddress/AddAddress': { title: '新增地址' },

  // Group-buy leader management and dispatch
  'ViewOrder/index': { title: '拼团详情' },
  'EditGrop/index': { title: '编辑拼团' },
  'sirdarHoarding/index': { title: '团长囤货管理' },
  'sirdarHoarding/StockpileDetails': { title: '团长囤货管理' },
  'ShippingTemplate/index': { title: '选择邮费模板' },
  'ShippingTemplate/AddTemplate': { title: '添加邮费模板' },
  'MergeOrders/index': { title: '合并订单' },
  'BatchOrderTransfer/index': { title: '批量转单' },
  'LogisticsDetail/index': { title: '物流信息' },
  'DataOverview/index': { title: '数据概览' },

  // Price-adjusted group-buys and the schedule
  'gPriceAdjustedGoods/index': { title: '调价拼团商品管理' },
  'gPriceAdjustedGoods/BatchPage': { title: '批量管理' },
  'gPriceAdjustedGoods/EditSplitBoxes': { title: '编辑分盒' },
  'gPriceAdjustedGoods/EditAdjustedProduct': { title: '编辑商品' },
  'gPriceAdjustedGoods/GroupSettings': { title: '拼团设置' },
  'GroupSchedule/index': { title: '排表' },

  // Stall setup and products
  'CreateStall/index': { title: '创建摊位', needsLogin: true },
  'CreateStall/StallFrom': { title: '创建摊位' },
  'CreateStall/CopyStall': { title: '复制摊位' },
  'CreateStall/draftbox': { title: '摊位草稿箱' },
  'EditStall/index': { title: '编辑摊位' },
  'Products/index': { title: '制品管理' },
  'Products/EditCategory': { title: '摆摊编辑分类' },
  'Products/EditProduct': { title: '编辑制品' },
  'Products/Specification': { title: '制品规格' },
  'Products/ImportGroupData': { title: '制品导入数据' },
  'Products/BatchPage': { title: '批量修改制品' },
  'StallSettings/index': { title: '摊位设置' },
  'StallSettings/StallAdminSettings': { title: '摊位管理员设置' },
  'StallSettings/GiftItems': { title: '选择赠品' },

  // Stall trading
  'Setupstall/index': {},
  'SearchStall/index': { title: '摆摊搜索' },
  'SearchStall/SearchGroupResults': { title: '摆摊搜索结果界面' },
  'StallAllOrders/index': { title: '摆摊全部订单' },
  'StallOrderdetails/index': { title: '摊位详情', staysOnSwipe: true, shareable: true },
  'StallPurchaseProcess/index': { title: '下单流程' },
  'StallManageQueues/index': { title: '管理排号' },
  'StallScanVerify/index': { title: '扫码核销' },
  'StallConfirmOrder/index': { title: '摆摊确认订单' },
  'StallCenter/index': { title: '摆摊个人中心', needsLogin: 'to load' },
  'StallCenter/SaveStallBuy': { title: '摆摊收藏列表' },
  'StallCenter/ShareQrcode': { title: '摊位分享' },
  'StallDataOvcer/index': { title: '摆摊数据概览' },
  'ManageStall/index': { title: '管理摊位' },
  'StallOrderDetail/index': { title: '摊位订单详情' },
  'StallQueueDetails/index': { title: '个人排队详情' },

  // Societies, circles and activities
  'Societies/Societies': { title: '发现社团' },
  'Societies/SocietiesHome': {},
  'Societies/CreateTeam': {},
  'Societies/DiscoverSocieties': { title: '发现社团' },
  'Societies/PostEvent': {},
  'circle/circle': { title: '圈子' },
  'circle/DiscoverCircle': { title: '发现圈子' },
  'circle/SearchCircle': { title: '搜索圈子' },
  'circle/HomeCircle': { title: '圈子' },
  'circle/CreatedCircle': {},
  'circle/PublishArticle': { needsLogin: true },
  'Activity/Activity': {},
  'AnimeExpo/AnimeExpo': {},
  'AnimeExpoDetail/AnimeExpoDetail': {},

  // Profile, account, wallet and rewards
  'profile/index': { title: '个人中心', tab: true, needsLogin: 'to load' },
  'profile/ViewDetails': { title: '查看资料', shareable: true },
  'profile/PersonalQRCode': { title: '个人二维码' },
  'profile/FollowFansList': {},
  'profile/EditProfile': {},
  'Level/MemberLevel': { title: '团员等级' },
  'Level/LeaderLevel': { title: '团长等级' },
  'Setting/index': { title: '设置' },
  'Setting/InvitationCode': { title: '邀请码填写' },
  'Setting/AccountSecurity': { title: '账号与安全' },
  'Setting/IdentityVerify': { title: '身份验证' },
  'Setting/ChangePhone': { title: '更换手机号' },
  'Setting/BindPhone': { title: '绑定手机号' },
  'Setting/SetPassword': { title: '设置密码' },
  'Setting/Blacklist': { title: '黑名单' },
  'Setting/AboutPellu': { title: '关于Pellu' },
  'policy/index': {},
  'ExternalWebView/index': { title: '关于Pellu' },
  'WebView/index': { title: 'webView' },
  'Feedback/index': { title: '意见反馈' },
  'Report/index': { title: '选择举报原因' },
  'ContactService/index': { title: '联系我们' },
  'RealNameVerification/index': { title: '实名认证' },
  'GroupTutorial/index': { title: '拼团教程' },
  'Wallet/index': { title: '钱包' },
  'Wallet/Balance': { title: '余额' },
  'Wallet/PaymentMethods': { title: '收款方式' },
  'Wallet/Withdraw': { title: '提现' },
  'Wallet/Faq': { title: '常见问题' },
  'Wallet/FaqDetail': { title: '常见问题' },
  'Wallet/Statement': { title: '流水明细' },
  'Wallet/BillDetail': { title: '提现信息' },
  'Coupon/index': { title: '优惠券' },
  'Coupon/historyCoupon': { title: '历史优惠券' },
  'Coupon/Newcomer': { title: '新人优惠券' },
  'CheckIn/index': { title: '我的签到' },
  'CheckIn/ReceiveRecord': { title: '领取记录' },
  'Thrusting/index': { title: '抽送' },
  'Thrusting/Detail': { title: '抽送详情' },
  'Thrusting/Create': { title: '发起抽送' },

  // Personal store setup and catalogue
  'CreateStore/index': { title: '创建店铺' },
  'CreateStore/draftbox': { title: '店铺草稿箱' },
  'EditStore/index': { title: '店铺编辑' },
  'StoreProducts/index': { title: '店铺商品' },
  'StoreProducts/GroupSettings': { title: '店铺设置' },
  'StoreProducts/EditCategory': { title: '商品分类修改' },
  'StoreProducts/BatchPage': { title: '商品批量操作' },
  'StoreProducts/ImportGroupData': { title: '店铺导入' },
  'StoreProducts/EditProduct': { title: '编辑商品' },
  'StoreProducts/Specification': { title: '编辑商品规格' },
  'StoreProducts/StoreManagement': { title: '店铺管理员设置' },
  'StoreBackend/index': { title: '店铺后台' },
  'StoreBackend/SaveStore': { title: '收藏店铺' },
  'StoreShippingFees/index': { title: '店铺运费模板管理' },
  'StoreShippingFees/AddTemplate': { title: '店铺运费模板添加' },

  // Personal store trading
  'StoreManagement/index': { title: '店铺后台管理' },
  'StoreManagement/OrderFilter': { title: '筛选搜索' },
  'StoreManagement/TransferAudit': { title: '转单审核' },
  'StoreManagement/StoreData': { title: '店铺数据' },
  'StoreOrderdetails/index': { title: '店铺详情' },
  'StoreSettlement/index': { title: '店铺订单确认' },
  'StoreOrders/index': { title: '店铺订单详情' },
  'StoreOrders/Delivery': { title: '发货方式' },
  'StoreAllOrder/index': { title: '店铺全部订单' },
  'StoreOrderTransfer/index': { title: '店铺转单' },
} satisfies Record<string, PageFacts>

type KnownPage = `/pages/${keyof typeof rows}`

// The compiler then finds a path that leads nowhere.
declare module '@/platform/page/address' {
  interface PageRegistry extends Record<KnownPage, true> {}
}

/** By path: "/pages/home/index". */
export const pages: ReadonlyMap<string, PageFacts> = new Map(
  Object.entries(rows).map(([name, facts]) => [`/pages/${name}`, facts]),
)

/** Pages that code without a view has to know by their path. */
export const homePage = '/pages/home/index'
export const oneTapSignInPage = '/pages/login/index'
export const phoneSignInPage = '/pages/login/MobileLogin'
