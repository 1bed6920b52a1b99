import { ClubActionType } from '../../src/utils/codes'
import { ok, refuse, type Call, type signedIn } from '../core'
import type { memberTables } from '../society/placeMembers'
import { logStep } from '../society/placeLog'
import { articles } from './articles'
import { moderates, postGone } from './rules'

const steps = { isTop: ClubActionType.pin, isQuantity: ClubActionType.excellent, isHidden: ClubActionType.hidePost }

/** Sets a mark on a post of the caller's own society or circle; the post says which one that is. */
export function markPost(place: keyof typeof memberTables, mark: 'isTop' | 'isQuantity' | 'isHidden', value: boolean) {
  return ({ user, body, ...town }: Call<string, typeof signedIn>) => {
    const post = town.db(articles).find(body.articleId)
    if (!post || post.isDraft || post.originType !== place) return refuse(postGone)
    if (!moderates(town, post, user)) return refuse('无操作权限')
    // Sent again after a lost answer, it is still one step.
    if (value && !post[mark]) logStep(town, post, steps[mark])
    post[mark] = value
    return ok()
  }
}
