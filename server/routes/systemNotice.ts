import type { SystemNotice } from '../../src/api/systemNotice'
import { anyone, ok, route } from '../core'
import { notices } from '../world/updates'

route('systemNotice/getLast', anyone, ({ db }) => ok<SystemNotice | undefined>(db(notices).all().at(-1)))
