import { type ActionType, action } from '../store/action'

/** The driver is back at a route that the phone has loaded: its pages are to be opened. */
export const RESUMED_ROUTE = 'session/RESUMED_ROUTE' as ActionType
export const resumeRoute = action(RESUMED_ROUTE)
