import type { Region, RegionGroup } from '../../src/api/region'
import { anyone, ok, route } from '../core'
import { regionGroups, regions } from '../world/regions'

route('region/list', anyone, () => ok<Region[]>(regions))
route('region/selectForPost', anyone, () => ok<RegionGroup[]>(regionGroups))
