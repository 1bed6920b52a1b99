/** Runs in the browser, beside the app's column: what a newcomer needs to try it. Only the development server adds it. */
import type { TownCard } from './development'

const style = `
  #developer-card {
    position: fixed; top: 32px; left: calc(50% + 264px); box-sizing: border-box; width: min(240px, 50% - 288px);
    max-height: calc(100% - 64px); padding: 18px; overflow: auto; border-radius: 18px; background: #fffc;
    color: #5a5f73; font: 13px/1.6 -apple-system, 'PingFang SC', 'Noto Sans CJK SC', 'Microsoft YaHei', sans-serif;
  }
  #developer-card h2 { margin: 16px 0 4px; color: #1d2030; font-size: 13px; font-weight: 600 }
  #developer-card h2:first-child { margin-top: 0 }
  #developer-card p { display: flex; flex-wrap: wrap; justify-content: space-between; gap: 0 8px; margin: 0 }
  #developer-card b { color: #3f7fe0; font-weight: 600; user-select: all }
  #developer-card button { padding: 2px 10px; border-radius: 12px; cursor: pointer }
  #developer-card [aria-pressed=true] { background: #e6f0ff; color: #3f7fe0 }
  @media (max-width: 899px) { #developer-card { display: none } }
`

const platforms = { web: '网页', ios: 'iOS', android: 'Android' }

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, ...content: (string | Node)[]) {
  const made = document.createElement(tag)
  made.append(...content)
  return made
}

const chosen = new URLSearchParams(location.search).get('platform') ?? sessionStorage.getItem('platform') ?? 'web'

function platformButton([name, label]: [string, string]) {
  const button = element('button', label)
  button.ariaPressed = String(name === chosen)
  // The app reads it from the address at its start and keeps it for this tab.
  button.onclick = () => (location.search = `platform=${name}`)
  return button
}

const card = element('aside')
card.id = 'developer-card'
document.head.append(element('style', style))
document.body.append(card)

const line = (left: string, right: string) => element('p', element('b', left), element('span', right))

import.meta.hot?.on('pellu:town', ({ people, password, messages }: TownCard) => {
  card.replaceChildren(
    element('h2', '可登录的账号'),
    ...people.map(({ phone, name }) => line(phone, name)),
    element('p', '密码', element('b', password)),
    element('h2', '短信验证码'),
    ...(messages.length
      ? messages.map(({ purpose, phone, code }) => line(code, `${purpose} ${phone}`))
      : [element('p', '获取后显示在这里')]),
    element('h2', '模拟设备'),
    element('p', ...Object.entries(platforms).map(platformButton)),
  )
})
import.meta.hot?.send('pellu:town')
