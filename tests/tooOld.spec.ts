import { expect, test } from './support/test'

test('a browser that is too old for the app says what to update', async ({ openPhone }) => {
  const page = await openPhone({
    prepare: (context) => context.addInitScript(() => void (CSS.supports = () => false)),
  })
  await expect(page.getByText('Android System WebView')).toBeVisible()
})
