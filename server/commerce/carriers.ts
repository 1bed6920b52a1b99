/** The carriers of the town by the letters with which their numbers begin. */
const names: Record<string, string> = {
  BG: '白鸽速运',
  QN: '青鸟快递',
  YF: '云帆快递',
  HJ: '海鲸物流',
  SL: '松鹿速递',
  XH: '星河速运',
  MF: '蜜蜂快递',
  HY: '鸿雁快递',
  LN: '绿鸟快运',
  CF: '晨风速递',
  YT: '月兔快递',
  XS: '小松鼠快递',
  DT: '大同行物流',
  FZ: '风筝速运',
  JY: '锦鲤快递',
  QT: '蜻蜓速递',
  HT: '海豚快运',
  BL: '北岭物流',
  NX: '南巷快递',
  DJ: '东江速运',
  XQ: '西桥物流',
  ZL: '竹林快递',
  MS: '麦穗速递',
  YZ: '银杏快运',
  LT: '灵雀速运',
  CH: '橙盒快递',
  LH: '蓝盒物流',
  HH: '红狐速递',
  TW: '跳蛙快递',
  XN: '雪鸟物流',
  GS: '谷山快运',
  WY: '乌鸦快递',
  YL: '悦鹿速运',
  JX: '极星速递',
  PG: '蒲公英快递',
  QZ: '轻舟快运',
  KT: '快兔物流',
  AM: '安马速运',
  DS: '灯塔快递',
  SX: '山雀速递',
  HX: '花信快递',
  LM: '柳莺快运',
  YS: '燕山物流',
  TM: '糖猫快递',
  SH: '石虎速运',
}

export const carriers = Object.entries(names).map(([companyCode, companyName]) => ({ companyCode, companyName }))

export const carrierName = (code: string | undefined) => names[code ?? '']

/** Whose parcel a number may be. */
export const carriersOf = (number: string) =>
  carriers.filter(({ companyCode }) => number.toUpperCase().startsWith(companyCode))
