import { anyone, ok, route } from '../core'
import { regionGroups, regions } from '../world/regions'

route('region/list', anyone, () => ok(regions))
route('region/selectForPost', anyone, () => ok(regionGroups))
