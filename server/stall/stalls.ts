import { table } from '../core/table'
import { someCrowd, type Crowd } from '../world/crowds'
import { people } from '../world/people'
import { pictureAddress } from '../world/pictures'

export interface StallRow {
  id: number
  userId: number
  title: string
  content: string
  picture: string
  /** 0 draft, 1 opens later, 2 open, 3 closed for now, 4 over. */
  status: number
  time: number
  likes: Crowd
}

/** Owner, title, what it says of itself, picture, state. */
const given: [owner: string, title: string, content: string, picture: string, status: number][] = [
  ['小熊掌柜', '小熊掌柜的小摊', '徽章、立牌、小熊挂件，认准门口那只会鞠躬的熊', 'post-04', 2],
  ['林小满', '林小满的抽屉', '清出来的好心情：贴纸、明信片、收纳册', 'post-54', 2],
  ['云朵贩卖机', '云朵贩卖机｜原创贴纸', '会飘，会下雨，不会掉胶', 'post-26', 2],
  ['团长阿柚', '阿柚的现货角', '拼团余量，现货现发，认领请报柄图', 'post-28', 2],
  ['南瓜不是瓜', '南瓜涂装铺', '补色、修腿、换底座，现场可看进度', 'post-43', 1],
  ['青柠汽水', '汽水画片站', '手绘头像现场画，二十分钟一张', 'post-10', 2],
  ['海盐芝士', '海边的画室合志摊', '第四本《夏天的第一口冰》首发', 'post-48', 1],
  ['机械猫修理铺', '机械猫零件柜', '底座、支架、螺丝，还有一点点机油味', 'post-18', 3],
  ['糯米团子', '痛包装修材料店', '底板、透明层、别针，按斤卖也行', 'post-07', 2],
  ['月见草', '月亮手帐铺', '票根贴、和纸胶带、旧邮票', 'post-51', 3],
  ['雾里看画', '旧画集小书摊', '可以翻，可以坐，可以聊作者', 'post-20', 2],
  ['小鹿', '小鹿的森林手作', '披风、花环、兽耳发夹', 'post-34', 1],
  ['星野咕咕', '咕咕本子铺（真的有货）', '这次没有咕', 'post-38', 2],
  ['蓝莓松饼', '松饼和徽章', '买三枚徽章送一块松饼，松饼限量', 'post-22', 3],
  ['七七同学', '无料交换桌', '不卖东西，只换快乐', 'post-31', 2],
  ['阿澈', '声优签名板交换', '只看不卖，看完请鼓掌', 'post-58', 4],
  ['林小满', '秋天的摊（还没想好名字）', '', 'post-32', 0],
]

const day = 24 * 3600_000

export const stalls = table<StallRow>('stalls', (seed) =>
  given.map(([owner, title, content, picture, status]) => ({
    userId: seed.db(people).filter(({ name }) => name === owner)[0]!.id,
    title,
    content,
    picture: pictureAddress(`${picture}.webp`),
    status,
    time: seed.now - seed.between(1, 60) * day,
    likes: someCrowd(seed, 3_000),
  })),
)
