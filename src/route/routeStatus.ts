import type { RouteStatus } from './records'

// How far a route is.

export const NOT_STARTED = 'NOT_STARTED' satisfies RouteStatus
export const STARTED = 'STARTED' satisfies RouteStatus
export const DEPARTED_ORIGIN = 'DEPARTED_ORIGIN' satisfies RouteStatus
/** Back where the route began: the server has no other name for it. */
export const ARRIVED_ORIGIN = 'ARRIVED_ORIGIN' satisfies RouteStatus
export const COMPLETED = 'COMPLETED' satisfies RouteStatus
