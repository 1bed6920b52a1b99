import { expect, it } from 'vitest'
import { composerOf, draftCard } from './draftCard'

it('fills in what a draft lacks and keeps the rest', () => {
  const row = { id: 4, originType: 0, title: null, coverImageUrl: 'a.png', summary: '半句话', likeNum: 2 }
  expect(draftCard(row)).toMatchObject({
    id: 4,
    title: '',
    coverImgUrl: 'a.png',
    content: '半句话',
    userName: '我',
    profilePictureUrl: '/static/images/headImg.png',
    likeNum: 2,
  })
})

it.each([
  [0, '/pages/release/release', 'RE_MEN'],
  [1, '/pages/release/release', 'SHE_TUAN'],
  [2, '/pages/circle/PublishArticle', undefined],
  [3, '/pages/release/release', 'RE_MEN'],
  [7, undefined, undefined],
])('opens a draft of kind %i in the right composer', (originType, path, entrance) => {
  const composer = composerOf({ id: 4, originType })
  expect(composer?.path).toBe(path)
  expect(composer && 'Entrance' in composer.query ? composer.query.Entrance : undefined).toBe(entrance)
})
