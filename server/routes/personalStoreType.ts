import type { PersonalStoreType } from '../../src/api/personalStoreType'
import { anyone, ok, page, route } from '../core'
import { storeTypes } from '../store/storeTypes'

route('personalStoreType/select', anyone, ({ body, db }) => ok<PersonalStoreType[]>(page(db(storeTypes).all(), body)))
