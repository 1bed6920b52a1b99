import { articleOrigin } from '../../src/utils/codes'
import { route, signedIn } from '../core'
import { mute, unmute } from '../society/memberModeration'

route('circleMembers/toBanSpeak', signedIn, mute(articleOrigin.circle))
route('circleMembers/removeBanSpeak', signedIn, unmute(articleOrigin.circle))
