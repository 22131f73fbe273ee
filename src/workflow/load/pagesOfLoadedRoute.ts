import { startGps } from '../../calls/phone/actions'
import { hasStartedGPS } from '../../calls/phone/selectors'
import { hasHOSType } from '../../configuration/selectors'
import { COMPLETED } from '../../route/constants'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  getAllTransports,
  getBulkArriveStopKeys,
  hasSelectedTransports,
  hasStartedRoute,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { pushNavigation, showPages } from '../../ui/actions'
import { getNavigationStackComponents, isOnPage } from '../../ui/selectors'
import { getPagesBelowRoute, getRoutePages } from './routePages'

type Step = Sendable<RootState>

/** Brings the driver to where the loaded route is. */
export const restoreRouteNavigation =
  (cameFromNotification = false) =>
  ({ state }: Now): Step => {
    const status = getActiveRouteStatus(state)
    if (getActiveRouteId(state) === undefined || status === COMPLETED) return []
    const open = getNavigationStackComponents(state)
    const pages = getRoutePages({
      status,
      transportCount: getAllTransports(state).length,
      hasSelectedTransports: hasSelectedTransports(state),
      hasBulkArrival: getBulkArriveStopKeys(state).length > 0,
      isLeavingOrigin: !cameFromNotification && open.includes('LeavingDCPage'),
    })
    const showRoute = showPages([...getPagesBelowRoute(open), ...pages])

    if (hasStartedRoute(state)) {
      // The rules for the working hours come first.
      if (isOnPage(state, 'HosTypeSelectionPage') && !hasHOSType(state)) return []
      return [showRoute, hasStartedGPS(state) ? [] : startGps()]
    }
    // The way back to the choice of the route stays open, and so does what was opened since.
    if (!open.includes('RouteLoadPage')) return showRoute
    return pages.filter(page => !open.includes(page)).map(page => pushNavigation(page))
  }
