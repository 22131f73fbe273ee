import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { OrderRecord } from '../../server/records'
import type { Id, Time } from '../records'

// What happens at stops. These events name the stops by their keys, and count as soon as they're queued.

const answers = createAnswers('stop')
const define = createPlainActions('stop')

export const ARRIVE_STOP = answers('ARRIVE_STOP')
export const START_SERVICE = answers('START_SERVICE')
export const DEPART_STOP = answers('DEPART_STOP')

interface OfSelectedStop {
  readonly stopId?: Id
}

export const CANCEL_STOP = answers<'CANCEL_STOP', OfSelectedStop>('CANCEL_STOP')
export const UNDELIVER_STOP = answers<'UNDELIVER_STOP', OfSelectedStop>('UNDELIVER_STOP')
/** The driver comes again later: the phone adds a stop for that. */
export const REDELIVER_STOP = answers<'REDELIVER_STOP', OfSelectedStop>('REDELIVER_STOP')
export const CLONE_STOP = answers('CLONE_STOP')
export const PREPARE_BULK_ARRIVE = answers('PREPARE_BULK_ARRIVE')
export const FINISH_BULK_ARRIVE = answers('FINISH_BULK_ARRIVE')
export const CANCEL_BULK_ARRIVE = answers('CANCEL_BULK_ARRIVE')
export const INFORM_NEXT_STOP = answers('INFORM_NEXT_STOP')
export const SEND_STOPS_TO_REORDER = answers('SEND_STOPS_TO_REORDER')
/** Where the phone was at an event; each kind of event has a call of its own. */
export const SEND_STOP_GEOLOCATION = answers('SEND_STOP_GEOLOCATION')
/** What another app names by key is looked up. */
export const FETCH_LOCATION_ID = answers<
  'FETCH_LOCATION_ID',
  { readonly stopTypeKey: string; readonly stopKey: string; readonly routeId: Id }
>('FETCH_LOCATION_ID')
export interface OrderOfOtherApp {
  readonly order: OrderRecord
  readonly stopKey: string
}
export const FETCH_SKU_ID = answers<
  'FETCH_SKU_ID',
  { readonly handedIn: readonly OrderOfOtherApp[]; readonly routeId: Id }
>('FETCH_SKU_ID')
export const [DEPART_STOP_ANNOUNCED, announceDepartStop] = define(
  'DEPART_STOP_ANNOUNCED',
  (stopKeys: readonly string[], actualDeparture: Time) => ({ stopKeys, actualDeparture }),
)

/** What the driver said to the suggested next stop. */
export const PRO_SUGGESTION_CONFIRMED_ACCEPTED = 'ACCEPTED'
export const PRO_SUGGESTION_CONFIRMED_TIMEOUT = 'AUTOMATIC'
export const PRO_SUGGESTION_CONFIRMED_REFUSED = 'REFUSED'
