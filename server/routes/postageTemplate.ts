import type { PostageTemplate } from '../../src/api/postageTemplate'
import { storeState } from '../../src/utils/codes'
import { freightChoices, postageTemplates, templatesOf } from '../commerce/freight'
import { ownTemplate, readTemplate, templateRecord } from '../commerce/postageForm'
import { ok, page, refuse, route, sameId, signedIn } from '../core'
import { isDraft } from '../store/storeForm'
import { stores, type StoreRow } from '../store/stores'

route('postageTemplate/select', signedIn, ({ db, user, body }) =>
  ok<PostageTemplate[]>(page(templatesOf(db, user.id).reverse(), body).map(templateRecord)),
)

route('postageTemplate/getOne/:id', signedIn, ({ db, user, params }) =>
  ok<PostageTemplate>(templateRecord(ownTemplate(db, user, params.id))),
)

/** Sent again after a lost answer, a template is still one. */
route('postageTemplate/add', signedIn, ({ db, user, body }) => {
  const template = readTemplate(body)
  const isKnown = templatesOf(db, user.id).some((known) => contentOf(known) === contentOf(template))
  if (!isKnown) db(postageTemplates).add({ ...template, ownerId: user.id })
  return ok(null, '添加成功')
})

const contentOf = ({ name, rule, charges, barred }: ReturnType<typeof readTemplate>) =>
  JSON.stringify([name, rule, charges, barred])

route('postageTemplate/update', signedIn, ({ db, user, body }) => {
  Object.assign(ownTemplate(db, user, body.id), readTemplate(body))
  return ok(null, '更新成功')
})

/** Its orders need a freight rule; a store that is taken down may open again. */
const isSelling = ({ status }: StoreRow) => status === storeState.open || status === storeState.takenDown

route('postageTemplate/delete/:id', signedIn, ({ db, user, params }) => {
  const { id } = ownTemplate(db, user, params.id)
  const isInForce = db(freightChoices).filter(({ templateId }) => sameId(templateId, id)).length > 0
  const isInStore = db(stores).filter((store) => isSelling(store) && sameId(store.postageTemplate, id)).length > 0
  if (isInForce || isInStore) return refuse('该模板正在使用，不能删除')
  for (const store of db(stores).filter((one) => isDraft(one) && sameId(one.postageTemplate, id)))
    store.postageTemplate = undefined
  db(postageTemplates).remove(id)
  return ok(null, '删除成功')
})
