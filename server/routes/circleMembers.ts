/*
 * Has memberRoutes set up the member routes for circles, under circleMembers.
 */
import { memberRoutes } from '../society/memberRoutes'
import { circle } from '../society/placeKinds'

memberRoutes('circleMembers', circle)
