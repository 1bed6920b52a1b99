/**
 * Turns the server's numeric codes into labels. Each table is a list of these pairs, built by
 * `codes`, so that a picker can show it in order and `getCodeLabel` can search it by number.
 * `getListLabel` does the same for lists that a page brings along, but compares strictly. Labels
 * may repeat within a table: "已支付" is both 1 and 5 in `OrderStatus`, so a label can't be turned
 * back into its number.
 */
interface Code {
  label: string
  value: number
}

/**
 * Numbers the labels upwards from `first`, so a label's place is its value: one inserted in the
 * middle shifts all behind it. Tables with a gap or another order join several runs: `codes(3,
 * '仅互关好友可见', '仅自己可见')` gives 3 and 4, and free shipping puts 1 before 0.
 */
const codes = (first: number, ...labels: string[]): Code[] =>
  labels.map((label, index) => ({ label, value: first + index }))

/** What the server's whole numbers mean, in the order in which a picker offers them. */
export const codeTable = {
  gender: codes(0, '男', '女', '不展示'),

  ClubApplicationStatus: codes(0, '待审核', '审核中', '审核通过', '审核失败'),
  ClubMuteTime: codes(0, '1天', '3天', '7天', '永久'),
  ClubApplyStatus: codes(0, '申请加入', '已申请', '已加入'),
  ClubArticleVisibleStatus: [...codes(0, '公开可见'), ...codes(3, '仅互关好友可见', '仅自己可见')],

  ReleaseStatus: codes(0, '待发布', '发布完成', '发布成功'),
  ReleaseAuditStatus: codes(0, '待审核', '审核中', '审核完成'),
  ArticleSource: codes(0, '普通', '社团', '圈子'),

  GroupCommodityGoodsStatus: codes(0, '无', '备货中', '已采购', '已到货'),
  GroupCommodityGoodsShelfStatus: codes(1, '上架', '下架'),
  CommodityIsFreeShipping: [...codes(1, '包邮'), ...codes(0, '不包邮')],
  CommodityIsFrozen: codes(0, '解除冻结', '冻结'),
  CommodityIsGift: codes(0, '否', '是'),

  GroupSetting: codes(0, '无', '下单后进入群聊', '成团后进入群聊'),
  PaymentMethod: codes(0, '全款', '定尾'),
  GroupCommodityDeliveryMethod: codes(0, '团长发货', '平台发货'),
  GroupPriorityPurchaseSetting: codes(0, '无', '团长优先', '团长和管理员优先', '团长和管理员、部分团员优先'),
  GroupStatus: codes(0, '待开始', '进行中', '已截团', '已下架', '已流团'),

  TransactionType: codes(0, '全款', '定金', '尾款', '退补差价', '加收尾款', '已退款'),
  PaymentStatus: codes(0, '未开始', '待支付', '已支付'),
  CouponType: codes(0, '普通代金券', '邮费代金券'),
  CouponSourceType: codes(0, '官方活动'),

  OrderStatus: codes(
    0,
    '待支付',
    '已支付',
    '已关闭',
    '已取消',
    '待补款',
    '已支付',
    '待排发',
    '待发货',
    '待收货',
    '已签收',
    '已完成',
  ),
  DispatchStatus: codes(0, '已排发', '待发货', '已发货', '已签收', '已取消排发', '已完成', '待排发'),
  TransferOrderStatus: codes(0, '转单', '取消转单', '已转单'),
  OrderType: codes(0, '普通订单', '转单', '拆单', '合单'),
  SevenGeographicalRegions: codes(
    0,
    '华北地区',
    '东北地区',
    '华东地区',
    '华中地区',
    '华南地区',
    '西南地区',
    '西北地区',
  ),
  DispatchPaymentStatus: codes(0, '待支付', '支付中', '支付成功', '支付失败', '支付超时'),
  DispatchDeliveryStatus: codes(0, '无', '待发货', '已发货', '已签收', '已取消排发'),

  StallStatus: codes(0, '草稿', '待开始', '开摊中', '已收摊', '已结束'),
  StallOrderStatus: codes(0, '待支付', '待核销', '超时关闭', '已取消', '待收货', '已完成', '已过号'),
  StallQueueStatus: codes(0, '待下单', '已超时', '已取消', '已过号', '待支付', '待核销', '已核销', '已完成'),

  WithdrawalSource: codes(0, '拼团排发', '摆摊', '商品', '运费', '囤货费用', '店铺'),
  WalletFlowStatus: codes(0, '提现发起', '提现中', '提现完成', '交易成功'),
  WithdrawalMethod: codes(0, '微信', '支付宝', '微信'),
  LotteryStatus: codes(0, '自动开奖', '已开奖', '已取消'),
  LotteryParticipateStatus: codes(0, '取消参与', '未中奖', '已中奖', '参与抽奖'),
  RealNameAuthStatus: codes(0, '未认证', '认证中断', '已认证', '认证失败'),
  PrizeLogisticsStatus: codes(0, '待发货', '待收货', '已收货', '已完成'),
  WithdrawalReviewStatus: codes(0, '审核中', '审核通过', '审核拒绝'),

  PolicyType: codes(
    1,
    '隐私政策',
    '用户协议',
    '参与拼团须知',
    '抽奖发布须知',
    '创建圈子须知',
    '创建社团须知',
    '创建摊位须知',
    '定金交易须知',
    '囤货须知',
    '发布拼团须知',
    '逛摊下单须知',
    '社区规范',
    '实名认证服务协议',
    '拼团助力规则',
  ),

  ShopStatus: codes(0, '草稿', '营业中', '下架中', '已结束'),
  ShopOrderStatus: codes(
    0,
    '待支付',
    '待补尾款',
    '已支付',
    '待发货',
    '待收货',
    '已收货',
    '已完成',
    '订单取消',
    '超时关闭',
  ),
  OrderTransferStatus: codes(0, '等待卖家审核', '卖家审核通过', '卖家拒绝转单', '转单已被接收', '转单取消'),
}

/**
 * Follows the table's keys, so a misspelt table name fails when types are checked.
 */
export type CodeTableName = keyof typeof codeTable

/** Codes also arrive as texts and flags: "7" is 7, true is 1, and an empty text is 0. */
export function getCodeLabel(table: CodeTableName, value: unknown) {
  // Needed before the conversion: `Number(null)` is 0 and would show the first label of most
  // tables for a value that isn't there.
  if (value === undefined || value === null) return ''
  // What isn't a number becomes `NaN`, which equals no code, so it ends as an empty text like an
  // unknown number does.
  return codeTable[table].find((code) => code.value === Number(value))?.label ?? ''
}

/** The same for a page's own list, where a value counts only with its kind: "1" is not 1. */
export function getListLabel<Row extends object>(
  list: readonly Row[],
  value: unknown,
  labelKey = 'label' as keyof Row,
  valueKey = 'value' as keyof Row,
) {
  // The first row that fits wins. Objects match only if they are the same object.
  const label = list.find((row) => row[valueKey] === value)?.[labelKey]
  // Only `null` and `undefined` become an empty text; a 0 or `false` in the row is shown as such.
  return String(label ?? '')
}
