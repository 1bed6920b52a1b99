import { ok, route, signedIn } from '../core'

/** A broken-off check counts as failed, so that the next one may start. */
route('userReal/faceVerifyFail', signedIn, ({ user }) => {
  if (user.certifyStatus !== 2) user.certifyStatus = 3
  return ok()
})
