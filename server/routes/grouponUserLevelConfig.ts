import type { GrouponUserLevelConfig } from '../../src/api/grouponUserLevelConfig'
import { levelRules } from '../account/levelRules'
import { ok, route, signedIn, whole } from '../core'

/** The real backend keeps no order here either, so neither does this one. */
route('grouponUserLevelConfig/select', signedIn, ({ body, db }) => {
  const userRole = whole(body.userRole, { name: '角色', most: 1 })
  const rules = db(levelRules).filter((rule) => rule.userRole === userRole)
  return ok<GrouponUserLevelConfig[]>([...rules.slice(4), ...rules.slice(0, 4)])
})
