/*
 * These two browser tests drive the phone pages against a test server whose tables they also read
 * and write directly. The first prepares the comment rows, mutes and blacklists their author
 * through the dialogs, and then checks both the buttons and the stored membership row, before a
 * second phone opens the same post without those rights. The second makes a request fail while the
 * page loads and expects the owner's control to appear all the same.
 */
import { articles } from '../server/posts/articles'
import { comments } from '../server/posts/comments'
import { societyMembers } from '../server/society/societies'
import { button, me, topButton } from './support/steps'
import { expect, test } from './support/test'

test('the owner mutes and blacklists a member from a comment; another society’s owner may not', async ({
  openPhone,
  server,
}) => {
  // 青柠汽水 is an ordinary member; others who comment may be guests.
  const memberId = 2
  // Whichever comment the page shows first now belongs to member 2, so the row checked further
  // down is the one that the buttons act on.
  for (const comment of server.db(comments).all()) comment.userId = memberId
  const post = server
    .db(articles)
    .filter(
      ({ id, originType, originId }) =>
        originType === 1 && originId === 1 && server.db(comments).filter((row) => row.articleId === id).length > 0,
    )[0]!

  const page = await openPhone({ as: me, address: '/pages/Societies/SocietiesHome' })
  await page.getByRole('tab', { name: '社团动态' }).click()
  await page.getByTestId('feed-card').filter({ hasText: post.title }).click()
  // A locator is resolved anew at each use, so it still finds the comment after its buttons have
  // changed their text.
  const comment = page.locator('.comment-body').first()
  await button(page, '禁言').first().click()
  await topButton(page, '1天').click()
  await expect(page.getByText('是否确认禁言该成员？')).toBeVisible()
  await topButton(page, '确定').click()
  await expect(comment.getByRole('button', { name: '已禁言' })).toBeVisible()

  await comment.getByRole('button', { name: '拉黑' }).click()
  await expect(page.getByText('是否确认拉黑该成员？')).toBeVisible()
  await topButton(page, '确定').click()
  await expect(comment.getByRole('button', { name: '已拉黑' })).toBeVisible()
  const [member] = server.db(societyMembers).filter((row) => row.placeId === 1 && row.userId === memberId)
  expect(member).toMatchObject({ isBlack: true })
  expect(member!.mutedUntil).toBeGreaterThan(0)

  // Leads a society of their own, and claims that role for this post.
  const stranger = await openPhone({ as: '13800138002', address: '/pages/Societies/SocietiesHome' })
  await expect(button(stranger, '转让社团')).toBeVisible()
  // The address claims userRole=0, the same value that the owner's page uses in the test below, so
  // a page that went by the address alone would show the buttons.
  await stranger.goto(`/#/pages/article/article?id=${post.id}&originType=1&userRole=0`)
  // Wait for a comment first: a count of zero would hold at once on a page that is still loading.
  await expect(stranger.locator('.comment-body').first()).toBeVisible()
  for (const name of ['置顶', '取消置顶', '禁言', '拉黑']) await expect(button(stranger, name)).toHaveCount(0)
})

test('who keeps order over a post may do so as soon as the line is back', async ({ openPhone, server }) => {
  const post = server.db(articles).filter(({ originType, originId }) => originType === 1 && originId === 1)[0]!
  // The fault has to be in place before openPhone, because the page sends its requests while it
  // opens.
  server.faults.add({ path: 'corporation/myCorporation', drop: true })
  const page = await openPhone({ as: me, address: `/pages/article/article?id=${post.id}&originType=1&userRole=0` })
  await expect(button(page, '隐藏此动态')).toBeVisible()
})
