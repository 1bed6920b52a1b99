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
    '<p class="van-overlay" style="position:fixed;top:0;background:\\75rl(https://foreign.example/a.png);color:red">盖住</p>',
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

test('a tapped link never leaves the page by itself', async ({ server, openPhone }) => {
  server.faults.add({
    path: 'systemContentConfig/getOne',
    body: { code: 200, success: true, data: { content: '<a href="https://foreign.example/">官网</a>' } },
  })
  const page = await openPhone({ address: policy })
  const address = page.url()
  await page.getByText('官网').click()
  await page.waitForTimeout(300)
  expect(page.url()).toBe(address)
})
