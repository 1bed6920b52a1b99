import type { GrouponOwnerPostageTemplate } from '../../src/api/grouponOwnerPostageTemplate'
import { choiceOf, freightChoices } from '../commerce/freight'
import { ownTemplate } from '../commerce/postageForm'
import { ok, refuse, route, sameId, signedIn, type Call } from '../core'

const postageType = 3

route('grouponOwnerPostageTemplate/selectByUserId', signedIn, ({ db, user }) => {
  const choice = choiceOf(db, user.id)
  return ok<GrouponOwnerPostageTemplate | null>(
    choice ? { id: choice.id, postageType, postageModel: choice.templateId } : null,
  )
})

/** A leader has one choice at most, also when two phones make their first. */
const choose = ({ db, user, body }: Call<string, typeof signedIn>) => {
  const { id: templateId } = ownTemplate(db, user, body.postageModel)
  const choice = choiceOf(db, user.id)
  if (choice) choice.templateId = templateId
  else db(freightChoices).add({ ownerId: user.id, templateId })
  return ok(null, '设置成功')
}
route('grouponOwnerPostageTemplate/add', signedIn, choose)

route('grouponOwnerPostageTemplate/update', signedIn, choose)

route('grouponOwnerPostageTemplate/delete/:id', signedIn, ({ db, user, params }) => {
  const choice = choiceOf(db, user.id)
  if (choice && !sameId(choice.id, params.id)) return refuse('运费设置已变更，请重新选择')
  if (choice) db(freightChoices).remove(choice.id)
  return ok(null, '设置成功')
})
