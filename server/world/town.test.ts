import { expect, test } from 'vitest'
import { groupBuyState, stallState, storeState } from '../../src/utils/codes'
import { wallets } from '../account/wallets'
import { chatFriends, chatGroupMembers } from '../chat/chats'
import { createBackend } from '../core/backend'
import { groupBuyNamed, groupBuys } from '../groupBuy/groupBuys'
import { storeNamed, stores } from '../store/stores'
import { stallNamed, stalls } from '../stall/stalls'
import { comments } from '../posts/comments'
import { activityParticipators } from '../society/activities'
import { addPerson } from './accounts'
import { lotteryMembers } from './lotteries'
import { people, personNamed } from './people'
import { relations } from './relations'

const { db } = createBackend()
const idOf = (name: string) => personNamed(db, name).id

const places = {
  groupBuys: {
    find: groupBuyNamed,
    named: {
      团长阿柚: '星海第三弹徽章拼团 夏日祭浴衣立牌 月海挂件拼团 月海立牌拼团 月海画集预订 星海第二弹（已截团）',
      蓝莓松饼: '整箱贴纸分装，按张算 整箱闪卡分盒',
      七七同学: '双人立牌，找另一半 三人立牌，凑齐就发',
      林小满: '谷子收纳册第二版',
      星野咕咕: '咕咕本通贩（流团）',
    },
  },
  stalls: {
    find: stallNamed,
    named: {
      林小满: '林小满的抽屉',
      小熊掌柜: '小熊掌柜的小摊',
      云朵贩卖机: '云朵贩卖机｜原创贴纸',
      青柠汽水: '汽水画片站',
      机械猫修理铺: '机械猫零件柜',
      小鹿: '小鹿的森林手作',
    },
  },
  stores: {
    find: storeNamed,
    named: {
      林小满: '小满的谷子铺 旧书角 夏日清仓 毕业季小店',
      云朵贩卖机: '云朵杂货铺',
      小熊掌柜: '小熊仓库',
      蓝莓松饼: '松饼徽章屋',
      雾里看画: '晴天文具铺',
    },
  },
}

test.each(Object.entries(places))('the %s that others count on belong to the right people', (_, { find, named }) => {
  for (const [owner, names] of Object.entries(named)) {
    for (const name of names.split(' ')) expect([name, find(db, name).ownerId]).toEqual([name, idOf(owner)])
  }
})

test('the town has as many places in each state as its lists need', () => {
  const statesOf = (rows: { ownerId: number; status: number }[], owner: string) =>
    rows.filter(({ ownerId }) => ownerId === idOf(owner)).map(({ status }) => status)
  const published = db(groupBuys).filter((row) => row.published)
  const open = db(stores).filter((store) => store.status === storeState.open && !store.systemDisable)

  expect(published.filter(({ status }) => status === groupBuyState.open)).toHaveLength(24)
  expect(new Set(statesOf(published, '团长阿柚'))).toEqual(new Set(Object.values(groupBuyState)))
  expect(statesOf(db(stalls).all(), '林小满').sort()).toEqual(Object.values(stallState))
  expect(open).toHaveLength(15)
  expect(statesOf(db(stores).all(), '林小满').filter((status) => status === storeState.draft)).toHaveLength(11)
})

test('some keep away from what others do', () => {
  const talkers = [...db(chatFriends).all().map((row) => row.ownerId), ...db(chatGroupMembers).all().map((row) => row.userId)] // prettier-ignore
  const owners = [...db(stalls).all(), ...db(stores).all()].map(({ ownerId }) => ownerId)
  for (const name of ['阿澈', '南瓜不是瓜']) expect(talkers).not.toContain(idOf(name))
  expect(owners).not.toContain(idOf('阿圆'))
})

test('samples that are made later still find whoever has changed their name', () => {
  const town = createBackend()
  town.db(people).find(1)!.name = '小满满'
  expect(town.db(comments).all()).not.toEqual([])
})

test('samples that are made later leave a newcomer alone', () => {
  const { db } = createBackend()
  const { id } = addPerson(db, { phone: '13900001234' })
  expect(db(relations).filter(({ userId, operateUserId }) => userId === id || operateUserId === id)).toEqual([])
  expect(db(wallets).find(id)).toBeUndefined()
  const joined = [...db(lotteryMembers).all(), ...db(activityParticipators).all()]
  expect(joined.filter(({ userId }) => userId === id)).toEqual([])
})
