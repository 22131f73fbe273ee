import { getI18n } from '../../i18n/selectors'
import { PRINT_DOCUMENT, PRINT_STOCK_AT_ROUTE_END } from '../../route/actions'
import { COMPLETED } from '../../route/routeStatus'
import { getActiveRouteStatus, getItemsForStockReport, getRouteStatusTranslated } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { launchPrinter } from '../printing/launchPrinter'

/** The report says at which point of the route it was made. */
const printStock =
  (getStatus: (state: RootState) => string, set = PRINT_DOCUMENT): Sendable =>
  ({ state }) => {
    const report = getItemsForStockReport(state)
    const status = getRouteStatusTranslated(getStatus(state), key =>
      String(getI18n(state).messages[key] ?? key),
    )
    return launchPrinter('stock', { ...report, routeKey: `${report.routeKey} - ${status}` }, set)
  }

export const printStockReport = printStock(getActiveRouteStatus)
/** Once it's on paper the route is completed. */
export const printStockAtRouteEnd = printStock(() => COMPLETED, PRINT_STOCK_AT_ROUTE_END)
