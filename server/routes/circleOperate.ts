import { articleOrigin } from '../../src/utils/codes'
import { route, signedIn } from '../core'
import { markPost } from '../posts/markPost'

route('circleOperate/articleTop', signedIn, markPost(articleOrigin.circle, 'isTop', true))
route('circleOperate/articleRemoveTop', signedIn, markPost(articleOrigin.circle, 'isTop', false))
route('circleOperate/articleHidden', signedIn, markPost(articleOrigin.circle, 'isHidden', true))
route('circleOperate/articleRemoveHidden', signedIn, markPost(articleOrigin.circle, 'isHidden', false))
