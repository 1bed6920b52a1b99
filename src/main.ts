import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { setMotionRule, startNavigation, useRoutes } from './platform/page'
import { openStorage } from './platform/storage/open'
import { launch } from './launch'
import { homePage, tabPages } from './pagePaths'
import { routes } from './routes'
import './styles/tokens.css'
import './styles/base.css'

useRoutes((path) => routes.get(path))

// Posts keep the motion that their card asks for; every other page opens the same way, whoever opens it.
setMotionRule((path, asked) =>
  path === '/pages/article/article' || tabPages.includes(path) ? asked : { animation: 'zoom-out', duration: 260 },
)

async function start() {
  await openStorage()
  const app = createApp(App).use(createPinia())
  startNavigation(homePage)
  app.mount('#app')
  launch()
}

void start()
