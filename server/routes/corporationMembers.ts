import { route, signedIn } from '../core'
import { mute, setBlack, society, unmute } from '../posts/moderation'

route('corporationMembers/toBanSpeak', signedIn, mute(society, 'corporationId'))
route('corporationMembers/removeBanSpeak', signedIn, unmute(society, 'corporationId'))
route('corporationMembers/toBlackList', signedIn, setBlack(true))
route('corporationMembers/removeBlackList', signedIn, setBlack(false))
