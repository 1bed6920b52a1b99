import { comments } from '../server/posts/comments'
import { pause } from './support/steps'
import { expect, test } from './support/test'

/** The policy page shows a text from the server as it came. */
const policy = '/pages/policy/index?type=1'

test('a text from outside runs nothing, loads nothing foreign and covers nothing', async ({ server, openPhone }) => {
  const attacks = [
    '<script>attacked = 1</script>',
    '<img src="/static/images/logo/72x72.png" onload="attacked = 1">',
    '<svg onload="attacked = 1"><script>attacked = 1</script></svg>',
    '<iframe srcdoc="<script>parent.attacked = 1</script>"></iframe>',
    '<a class="link" href="java&#10;script:attacked=1">脚本链接</a>',
    '<p class="van-overlay" style="position:fixed;top:0;border-image:\\75rl(https://foreign.example/a.png);color:red">盖住</p>',
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=attacked=1&gt;">',
  ]
  server.faults.add({
    path: 'systemContentConfig/getOne',
    body: { code: 200, success: true, data: { content: `<p>正文</p>${attacks.join('')}` } },
  })
  const foreign: string[] = []
  const page = await openPhone({
    address: policy,
    prepare: async (context) => void context.on('request', (request) => foreign.push(new URL(request.url()).host)),
  })
  const text = page.locator('.rich-text')
  await expect(text).toContainText('正文')
  await page.getByText('脚本链接').click()
  expect(await page.evaluate(() => 'attacked' in window)).toBe(false)
  expect(await text.locator('script, svg, iframe, style, [onload], [class]').count()).toBe(0)
  await expect(text.getByText('盖住')).toHaveCSS('position', 'static')
  await expect(text.getByText('盖住')).toHaveCSS('color', 'rgb(255, 0, 0)')
  expect(new Set(foreign)).toEqual(new Set([new URL(server.url).host]))
})

test('a text of the app keeps its layout, a comment takes no more room than its words', async ({
  server,
  openPhone,
}) => {
  const picture = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')}`
  const content =
    `<p style="white-space:pre-wrap;padding:9px;background:url(${server.url}/static/images/logo/72x72.png)">一\n二\n三</p>` +
    `<table height="2000000"><tr><td style="height:2000000px">四</td></tr></table><img src="${picture}">`
  server.faults.add({ path: 'systemContentConfig/getOne', body: { code: 200, success: true, data: { content } } })
  for (const comment of server.db(comments).all()) comment.content = content
  const page = await openPhone({ address: policy })
  const text = page.getByText('一')
  await expect(text).toHaveCSS('background-image', /72x72/)
  expect((await text.boundingBox())!.height).toBeGreaterThan(60)
  await expect(page.locator('.rich-text img')).toHaveAttribute('src', picture)

  await page.evaluate(() => void (location.hash = '/pages/article/article?id=1'))
  const comment = page.locator('.comment-body .rich-text').first()
  await expect(comment).toContainText('四')
  expect((await comment.boundingBox())!.height).toBeLessThan(120)
  await expect(comment.locator('img')).toHaveCount(0)
})

test('a tapped link never leaves the page by itself', async ({ server, openPhone }) => {
  server.faults.add({
    path: 'systemContentConfig/getOne',
    body: { code: 200, success: true, data: { content: '<a href="https://foreign.example/">官网</a>' } },
  })
  const page = await openPhone({ address: policy })
  const address = page.url()
  await page.getByText('官网').click()
  await pause(page)
  expect(page.url()).toBe(address)
})
