import { expect, it } from 'vitest'
import { findFriends, friendsOf } from './friends'

it('offers people only, by whatever names their rows come', () => {
  const rows = [
    { id: 31, friendId: 2, remarkName: '小鹿', profileUrl: 'a.png' },
    { id: 3, nickname: 'Mika' },
    { friendId: 4, type: 0, conversationType: 0, groupId: null },
    { friendId: 5, isGroup: true },
    { friendId: 6, type: '1' },
    { friendId: 7, chatType: 1 },
    { friendId: 10, type: 2 },
    { friendId: 8, conversationType: 'GROUP' },
    { friendId: 9, chatGroupId: 9 },
    { friendId: '__qvn_system__', remarkName: '系统消息' },
    { friendId: 'system' },
    { remarkName: '没有编号' },
  ]
  const picture = '/static/images/headImg.png'
  expect(friendsOf(rows)).toEqual([
    { friendId: '2', remarkName: '小鹿', profileUrl: 'a.png' },
    { friendId: '3', remarkName: 'Mika', profileUrl: picture },
    { friendId: '4', remarkName: '好友', profileUrl: picture },
  ])
  expect(friendsOf({ records: rows })).toEqual([])
  expect(findFriends(friendsOf(rows), ' IK ').map(({ friendId }) => friendId)).toEqual(['3'])
  expect(findFriends(friendsOf(rows), ' ')).toHaveLength(3)
})
