import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  plugins: [vue()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: { __PHONE__: 'false' },
  test: {
    include: ['{src,server,tests}/**/*.test.ts'],
    // Limits for what hangs, far beyond what a busy machine needs.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    setupFiles: 'tests/support/patience.ts',
    expect: { poll: { timeout: 20_000 } },
  },
})
