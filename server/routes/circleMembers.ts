import { route, signedIn } from '../core'
import { circle, mute, unmute } from '../posts/moderation'

route('circleMembers/toBanSpeak', signedIn, mute(circle, 'circleId'))
route('circleMembers/removeBanSpeak', signedIn, unmute(circle, 'circleId'))
