import { createSelector } from 'reselect'
import { deriveEach } from '../../../store/deriveEach'
import { sortByKey } from '../../../util/collections'
import type { Id } from '../../records'
import { isGivenUp } from '../../rules/stopStatus'
import { getStopsOfRoute, isSelfBillingStop } from '../stops/stops'
import { getActiveTransportIds, isOnActive } from '../stops/transports'
import { getAllStopTypes } from '../tables/tables'
import type { PricedStopParts } from './priceStop'

/** All of a stop that its prices rest on: an arrival changes none of it. */
export interface StopTerms
  extends Pick<PricedStopParts, 'id' | 'transport' | 'isFromSelfBilling' | 'isClosed' | 'isLeft'> {
  readonly orderIds: readonly Id[]
  readonly locationId?: Id
  /** There's a second visit for what wasn't delivered. */
  readonly isRedelivered: boolean
}

const NO_ORDERS: readonly Id[] = []
const getTermsOfStops = deriveEach({
  items: getStopsOfRoute,
  inputs: [getAllStopTypes],
  partsOf: (stop, stopTypes): StopTerms => ({
    id: stop.id,
    transport: stop.transport,
    locationId: stop.location,
    isFromSelfBilling: isSelfBillingStop({ stopType: stopTypes[stop.stopType ?? ''] }),
    isClosed: isGivenUp(stop),
    isLeft: Boolean(stop.actualDeparture),
    orderIds: stop.orders ?? NO_ORDERS,
    isRedelivered: Boolean(stop.redelivered || stop.redeliveryStop),
  }),
  make: terms => terms,
})

export const getTermsOfActiveStops = createSelector(
  [getTermsOfStops, getActiveTransportIds],
  (stops, transportIds): readonly StopTerms[] => {
    const active = stops.filter(({ transport }) => isOnActive(transportIds, transport))
    // A second visit lists the orders of the first, and takes them over, wherever it stands in the list.
    const lastVisitsLast = sortByKey(active, ({ isRedelivered }) => (isRedelivered ? 0 : 1))
    const visits = new Map(lastVisitsLast.flatMap(stop => stop.orderIds.map(id => [id, stop])))
    const isOwn = (stop: StopTerms) => (id: Id) => visits.get(id) === stop
    return active.map(stop =>
      stop.orderIds.every(isOwn(stop)) ? stop : { ...stop, orderIds: stop.orderIds.filter(isOwn(stop)) },
    )
  },
)
