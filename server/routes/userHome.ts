import { ok, route, signedInAnyAccount, table, text } from '../core'

/** What a person keeps on the home page, under their own id. */
const homes = table<{ id: number; tag: string }>('userHomes')

/** The saved text stands in a record that is itself sent as text. */
route('userHome/getUserTag', signedInAnyAccount, ({ user, db }) => {
  const home = db(homes).find(user.id)
  return ok<string | null>(home ? JSON.stringify({ tag: home.tag }) : null)
})

route('userHome/setUserTag', signedInAnyAccount, ({ user, body, db }) => {
  db(homes).add({ id: user.id, tag: text(body.tag, { name: '标签', least: 0, most: 5000 }) })
  return ok()
})
