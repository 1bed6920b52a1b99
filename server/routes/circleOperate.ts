import { route, signedIn } from '../core'
import { circle, markPost } from '../society/memberModeration'

route('circleOperate/articleTop', signedIn, markPost(circle, 'isTop', true))
route('circleOperate/articleRemoveTop', signedIn, markPost(circle, 'isTop', false))
route('circleOperate/articleHidden', signedIn, markPost(circle, 'isHidden', true))
route('circleOperate/articleRemoveHidden', signedIn, markPost(circle, 'isHidden', false))
