import { defineConfig } from '@playwright/test'
import { chromiumArguments, chromiumPath } from './tests/support/browser'

/** Journeys on the production build (`npm run build:tests` first), each test with a backend of its own. */
export default defineConfig({
  testDir: 'tests',
  testMatch: '*.spec.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // A second try keeps a busy machine from stopping a good change; the report names the test as flaky.
  retries: process.env.CI ? 1 : 0,
  workers: process.env.CI ? 6 : '75%',
  // Limits for what hangs, far beyond what a busy machine needs.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  reporter: process.env.CI ? 'dot' : 'line',
  outputDir: 'test-results',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    actionTimeout: 20_000,
    launchOptions: { executablePath: chromiumPath(), args: chromiumArguments },
  },
})
