import { anyone, ok, route, text } from '../core'

/** Nobody here runs a mini-program: the link opens the same page of the app in a browser. */
route('wxMiniProgram/generateUrlLink', anyone, ({ body, origin }) => {
  const path = text(body.path, { name: '页面' })
  const query = text(body.query, { name: '参数', least: 0, most: 500 })
  return ok<string>(`${origin}/#${path}${query && `?${query}`}`)
})
