import { type ErrorHandler, fail, succeed } from '../../calls/connectivity/failedCall'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, STARTED } from '../../route/routeStatus'
import { getActiveRouteStatus } from '../../route/selectors'
import { isConflictError, isResetContentCode } from '../../server/apiError'
import type { RouteStatus } from '../../server/records'
import { read, send } from '../../store/effects'
import { NOTIFICATION_TYPE_ALERT, notice } from '../../ui/notification/actions'
import { loadRouteAgain } from '../../workflow/load/requestRouteDetails'

/** What the route is once the office has the report. */
const STATUS_AFTER: { readonly [callName: string]: RouteStatus } = {
  startRoute: STARTED,
  departOrigin: DEPARTED_ORIGIN,
  arriveDestination: ARRIVED_ORIGIN,
  completeRoute: COMPLETED,
}

/**
 * The office says that the route isn't as the phone thinks. Perhaps it has the report, and only its answer was lost:
 * then all goes on as usual. If not, the driver can try again.
 */
export const refusedReportHandler: ErrorHandler = {
  applies: ({ callName, error }) =>
    callName in STATUS_AFTER && (isConflictError(error) || isResetContentCode(error)),
  *handle(failed) {
    yield* send(notice('driver.warn.syncing', NOTIFICATION_TYPE_ALERT))
    const isLoaded = yield* loadRouteAgain({ preventNavigationOnSuccess: true })
    const hasReport = isLoaded && (yield* read(getActiveRouteStatus)) === STATUS_AFTER[failed.callName]
    yield* hasReport ? succeed(failed) : fail(failed)
  },
}
