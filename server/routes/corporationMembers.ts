/*
 * Has memberRoutes set up the member routes for societies, under corporationMembers.
 */
import { memberRoutes } from '../society/memberRoutes'
import { society } from '../society/placeKinds'

memberRoutes('corporationMembers', society)
