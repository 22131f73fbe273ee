import { startGps } from '../../calls/phone/actions'
import { hasStartedGPS } from '../../calls/phone/selectors'
import { hasHOSType } from '../../configuration/selectors'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../../route/routeStatus'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  getAllTransports,
  getBulkArriveStopKeys,
  getStartTimeBulkArrive,
  hasSelectedTransports,
  hasStartedRoute,
} from '../../route/selectors'
import type { RouteStatus } from '../../server/records'
import type { Sendable } from '../../store/sendable'
import type { Now } from '../../store/state'
import { pushNavigation, showPages } from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { getNavigationStackComponents, isOnPage } from '../../ui/selectors'

type Pages = readonly PageName[]

/** The pages of a route, in the order in which the day opens them. */
const ROUTE_WORKFLOW_PAGES: Pages = [
  'RouteLoadPage',
  'TransportSelectionPage',
  'RouteAtAGlancePage',
  'LeavingDCPage',
  'StopListPage',
  'StopArrivalDetailsPage',
  'FinancialSummaryPage',
]

/** What lies below the pages of a route. Nobody goes back to the choice of the rules for the working hours. */
export function getPagesBelowRoute(open: Pages): Pages {
  const first = open.findIndex(page => ROUTE_WORKFLOW_PAGES.includes(page))
  return open.slice(0, first < 0 ? undefined : first).filter(page => page !== 'HosTypeSelectionPage')
}

interface Progress {
  readonly status: RouteStatus
  readonly transportCount: number
  readonly hasSelectedTransports: boolean
  readonly hasBulkArrival: boolean
  /** The barcodes for the gate are on screen. */
  readonly isLeavingOrigin: boolean
}

/** The pages that fit how far the route is. */
export function getRoutePages(progress: Progress): Pages {
  const { status, transportCount, hasSelectedTransports, hasBulkArrival, isLeavingOrigin } = progress
  const mustSelect = transportCount > 1 && !hasSelectedTransports
  const selection: Pages =
    transportCount > 1 ? ['RouteLoadPage', 'TransportSelectionPage'] : ['RouteLoadPage']
  const overview: Pages = [...selection, 'RouteAtAGlancePage']
  switch (status) {
    case NOT_STARTED:
      return transportCount > 1 ? selection : overview
    case STARTED:
      return isLeavingOrigin && transportCount > 0 ? [...overview, 'LeavingDCPage'] : overview
    case DEPARTED_ORIGIN:
      if (mustSelect) return selection
      return [...overview, 'StopListPage', ...(hasBulkArrival ? (['BulkArrivalPage'] as const) : [])]
    case ARRIVED_ORIGIN:
      return [...overview, 'StopListPage', 'FinancialSummaryPage']
    default:
      return overview
  }
}

/** Brings the driver to where the loaded route is. */
export const restoreRouteNavigation =
  (cameFromNotification = false) =>
  ({ state }: Now): Sendable => {
    const status = getActiveRouteStatus(state)
    if (getActiveRouteId(state) === undefined || status === COMPLETED) return []
    const open = getNavigationStackComponents(state)
    const pages = getRoutePages({
      status,
      transportCount: getAllTransports(state).length,
      hasSelectedTransports: hasSelectedTransports(state),
      // Stops that are only chosen are still in the list.
      hasBulkArrival: Boolean(getStartTimeBulkArrive(state)) && getBulkArriveStopKeys(state).length > 0,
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
