import { route, signedIn } from '../core'
import { circle, mute, unmute } from '../society/memberModeration'

route('circleMembers/toBanSpeak', signedIn, mute(circle, 'circleId'))
route('circleMembers/removeBanSpeak', signedIn, unmute(circle, 'circleId'))
