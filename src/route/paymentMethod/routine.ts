import { requestApiCall } from '../../calls/connectivity/actions'
import { FETCH_DRIVER } from '../../driver/actions'
import type { Now } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import {
  CANCEL_STOP,
  CLONE_STOP,
  FETCH_ROUTE_DETAILS,
  REDELIVER_STOP,
  SYNC_ROUTE_BY_NOTIFICATION,
  UNDELIVER_STOP,
} from '../actions'
import { getIdsAtStops } from '../entities/quantitiesAtStops'
import { findStopByKey } from '../entities/stopByKey'
import { isStopPending } from '../rules/stopStatus'
import { FETCH_PAYMENT_METHOD, resetPaymentMethodToOrder } from './actions'
import { getPaymentMethodsChangedToOrder } from './selectors'

/** Nothing was handed over there: whatever was registered is void. */
const forgetPayments =
  (stopKeys: readonly string[]) =>
  ({ state }: Now) => {
    const { entities } = state.route.entities
    const stopIds = stopKeys.flatMap(key => findStopByKey(entities, key)?.id ?? [])
    return getIdsAtStops(entities, stopIds)
      .orders.filter(id => id in getPaymentMethodsChangedToOrder(state))
      .map(resetPaymentMethodToOrder)
  }

/** What is brought again is paid again. The second visit may have been made on another phone. */
function forgetEarlierVisits({ state }: Now) {
  const { orders, stops } = state.route.entities.entities
  return Object.entries(getPaymentMethodsChangedToOrder(state)).flatMap(([id, { stopId = '' }]) =>
    stops[stopId]?.actualDeparture && isStopPending(stops[orders[id]?.stopId ?? ''])
      ? resetPaymentMethodToOrder(Number(id))
      : [],
  )
}

export const paymentMethodRoutine = [
  every([UNDELIVER_STOP.QUEUED, REDELIVER_STOP.QUEUED], ({ payload }) =>
    forgetPayments(payload.args.stopKeys),
  ),
  every(CANCEL_STOP.QUEUED, ({ payload }) => forgetPayments(payload.args.stopsKeys.map(({ key }) => key))),
  every(
    [CLONE_STOP.SUCCEEDED, FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED],
    () => forgetEarlierVisits,
  ),
  latest(FETCH_DRIVER.SUCCEEDED, ({ payload: { data } }) =>
    data.organization
      ? requestApiCall(
          'fetchPaymentMethod',
          { organizationId: data.organization.id, ignoreLoadingFeedback: true, isNeeded: true },
          FETCH_PAYMENT_METHOD,
        )
      : undefined,
  ),
] satisfies Routine
