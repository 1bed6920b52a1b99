import { table } from '../core/table'
import { personNamed } from '../world/people'
import { pictureAddress } from '../world/pictures'

export interface GroupBuyRow {
  id: number
  userId: number
  title: string
  picture: string
  /** 0 not open yet, 1 running, 2 closed, 3 taken down, 4 called off. */
  status: number
  /** Percent. */
  progress: number
  endTime: number
}

/** Leader, title, picture, progress, hours until it closes. */
const given: [leader: string, title: string, picture: string, progress: number, hours: number][] = [
  ['团长阿柚', '星海第三弹徽章拼团', 'goods-02', 94, 30],
  ['团长阿柚', '夏日祭浴衣立牌', 'goods-05', 61, 76],
  ['今天也要吃谷', '粉头发专场，一枚起拼', 'goods-01', 38, 120],
  ['蓝莓松饼', '整箱贴纸分装，按张算', 'goods-07', 82, 9],
  ['糯米团子', '痛包透明层团购', 'goods-13', 47, 200],
  ['云朵贩卖机', '云朵熊毛绒首批', 'goods-12', 100, 52],
  ['青柠汽水', '海边色纸复刻', 'goods-11', 73, 44],
  ['南瓜不是瓜', '涂装耗材大团', 'goods-06', 12, 300],
  ['七七同学', '双人立牌，找另一半', 'goods-08', 55, 18],
  ['小熊掌柜', '棕熊和白熊，都想带走', 'goods-04', 88, 64],
  ['雾里看画', '绝版画集再印登记', 'goods-03', 29, 480],
  ['林小满', '谷子收纳册第二版', 'goods-14', 66, 90],
  ['团长阿柚', '星海第二弹（已截团）', 'goods-10', 100, -90],
  ['星野咕咕', '咕咕本通贩（流团）', 'goods-15', 21, -300],
]

const hour = 3600_000

export const groupBuys = table<GroupBuyRow>('groupBuys', ({ db, now }) =>
  given.map(([leader, title, picture, progress, hours]) => ({
    userId: personNamed(db, leader).id,
    title,
    picture: pictureAddress(`${picture}.webp`),
    status: hours > 0 ? 1 : progress < 100 ? 4 : 2,
    progress,
    endTime: Math.ceil((now + hours * hour) / hour) * hour,
  })),
)
