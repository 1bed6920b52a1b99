import type { SystemConfig } from '../../src/api/systemConfig'
import { anyone, ok, route } from '../core'

/** Sellers may collect by their own codes, and the platform may do it for them. */
const either = 2

route('systemConfig/get', anyone, () =>
  ok<SystemConfig>({ grouponCollectionType: either, boothCollectionType: either }),
)
