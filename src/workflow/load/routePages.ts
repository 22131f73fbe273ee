import { ARRIVED_ORIGIN, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../../route/constants'
import type { RouteStatus } from '../../server/records'
import type { PageName } from '../../ui/pages'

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
