import { realNameState } from '../../src/utils/codes'
import { ok, route, signedIn } from '../core'

/** A broken-off check counts as failed, so that the next one may start. */
route('userReal/faceVerifyFail', signedIn, ({ user }) => {
  if (user.certifyStatus !== realNameState.verified) user.certifyStatus = realNameState.failed
  return ok()
})
