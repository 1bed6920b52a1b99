import { route, signedIn } from '../core'
import { markPost, society } from '../posts/moderation'

route('corporationApply/articleTop', signedIn, markPost(society, 'isTop', true))
route('corporationApply/articleRemoveTop', signedIn, markPost(society, 'isTop', false))
route('corporationApply/articleExcellent', signedIn, markPost(society, 'isQuantity', true))
route('corporationApply/articleRemoveExcellent', signedIn, markPost(society, 'isQuantity', false))
route('corporationApply/articleHidden', signedIn, markPost(society, 'isHidden', true))
route('corporationApply/articleRemoveHidden', signedIn, markPost(society, 'isHidden', false))
