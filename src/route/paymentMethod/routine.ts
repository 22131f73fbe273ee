import { requestApiCall } from '../../calls/connectivity/actions'
import { FETCH_DRIVER } from '../../driver/actions'
import { latest, type Routine } from '../../store/watch'
import { FETCH_ROUTE_DETAILS } from '../actions'
import { adoptOrderIds, FETCH_PAYMENT_METHOD } from './actions'

export const paymentMethodRoutine = [
  latest(FETCH_DRIVER.SUCCEEDED, ({ payload: { data } }) =>
    data.organization
      ? requestApiCall(
          'fetchPaymentMethod',
          { organizationId: data.organization.id, ignoreLoadingFeedback: true, isNeeded: true },
          FETCH_PAYMENT_METHOD,
        )
      : undefined,
  ),
  latest(FETCH_ROUTE_DETAILS.SUCCEEDED, () => ({ state }) => {
    const ids = state.route.entities.adoptedOrderIds
    return Object.keys(ids).length > 0 ? adoptOrderIds(ids) : undefined
  }),
] satisfies Routine
