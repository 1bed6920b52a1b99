import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { setMotionRule, startNavigation, useRoutes } from './platform/page'
import { openStorage } from './platform/storage/open'
import { launch } from './launch'
import { homePage } from './pages'
import { motionOf, routes } from './routes'
import './styles/tokens.css'
import './styles/base.css'

useRoutes((path) => routes.get(path))
setMotionRule(motionOf)

async function start() {
  await openStorage()
  const app = createApp(App).use(createPinia())
  startNavigation(homePage)
  app.mount('#app')
  launch()
}

void start()
