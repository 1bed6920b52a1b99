import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, loadEnv } from 'vite'
import { firstModules } from './scripts/firstModules.ts'
import { nameVersion } from './scripts/nameVersion.ts'
import { preloadFirstPage } from './scripts/preloadFirstPage.ts'
import { rpx } from './scripts/rpx.ts'
import { packagePublicKey } from './server/devKeys.ts'
import { localBackend } from './server/vitePlugin.ts'

/** What a browser build goes by unless its own settings say otherwise; a phone build names the real ones. */
const browserSettings = {
  // The local backend signs its update packages with a key of its own.
  VITE_PACKAGE_PUBLIC_KEY: packagePublicKey,
  // The device panel stands in for the carrier's sign-in service, which asks for some key.
  VITE_ALI_AUTH_ANDROID_SECRET: 'sample',
  VITE_ALI_AUTH_IOS_SECRET: 'sample',
}

/** What a phone build can't know by itself, and what comes of it. */
const neededOnPhones = {
  VITE_SERVER_ORIGIN: 'the app will find no backend.',
  VITE_OFFICIAL_WEBSITE: 'shared links and the code for the download will lead to the backend.',
}

/** What the app loads by itself before anything shows. */
const homePage = '/src/pages/home/index.vue'
const browserStorage = '/src/platform/storage/browserBackend.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig(({ mode }) => {
  const settings = loadEnv(mode, process.cwd())
  if (mode !== 'phone') Object.assign(process.env, browserSettings, settings)
  else {
    for (const [name, outcome] of Object.entries(neededOnPhones)) {
      if (!settings[name]) console.warn(`${name} is not set: ${outcome}`)
    }
  }

  const isFirst = firstModules([here('./src/main.ts'), here(`.${homePage}`)])

  return {
    plugins: [
      vue(),
      localBackend(),
      preloadFirstPage(mode === 'phone' ? [homePage] : [browserStorage, homePage]),
      mode === 'phone' && nameVersion(),
    ],
    resolve: { alias: { '@': here('./src') } },
    css: { postcss: { plugins: [rpx()] } },
    define: {
      // A phone build carries the shell's plugins and no device panel; a browser build the other way round.
      __PHONE__: JSON.stringify(mode === 'phone'),
      __VUE_OPTIONS_API__: 'false',
      __VUE_PROD_DEVTOOLS__: 'false',
    },
    build: {
      // Phone builds install on iOS 15.5 and later: the code scanner's plugin needs it.
      target: ['chrome87', 'safari15.5'],
      assetsInlineLimit: 2048,
      // Only a test reads it.
      manifest: mode !== 'phone',
      reportCompressedSize: false,
      rolldownOptions: {
        output: {
          // Small helpers that many pages share travel together: in a crowded hall each request costs more than they do.
          // What the first page needs waits for nothing else.
          codeSplitting: {
            groups: [
              {
                name: (id, graph) => (isFirst(id, graph) ? 'base' : null),
                test: /\/src\/(?!pages\/)\w+\//,
                priority: 1,
              },
              {
                name: 'shared',
                test: /\/src\/(api|utils|composables|components)\//,
                minShareCount: 6,
                maxModuleSize: 3000,
              },
              // What a seller's pages have in common: one of them alone would fetch more than fifty small files.
              {
                name: 'orders',
                test: /\/src\/commerce\/(orders|center|management|figures)\//,
                minShareCount: 3,
                includeDependenciesRecursively: false,
              },
            ],
          },
        },
      },
    },
    // The local backend says itself who may ask it: a build on another host may.
    server: { host: true, port: 5173, cors: false },
  }
})
