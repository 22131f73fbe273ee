import { createPlainActions } from '../../fragments/plainActions'
import { createItemCheckingActions } from '../itemChecking/itemChecking'
import type { Ref, Time } from '../records'

// Serving several stops together.

const define = createPlainActions('stop')

/** Its payload has the form of a queued `ARRIVE_STOP`, so that reducers can handle both alike. */
export const [ARRIVE_ALL_STOPS, arriveAllStops] = define(
  'ARRIVE_ALL_STOPS',
  (actualArrival: Time, stopKeys: readonly string[]) => ({ args: { actualArrival, stopKeys } }),
)
export const [TOGGLE_BULK_STOP, selectBulkStop] = define(
  'TOGGLE_BULK_STOP',
  (row: { readonly stopKeys: readonly string[] }) => row,
)
export const [SET_BULK_ARRIVE_KEY, setBulkArriveKey] = define('SET_BULK_ARRIVE_KEY', (group: number) => group)
export const [SET_START_TIME_BULKARRIVE, setStartTimeBulkArrive] = define(
  'SET_START_TIME_BULKARRIVE',
  (time: Time) => time,
)
export const [UPDATE_BULK_ARRIVAL_ITEMS_SIZE, updateBulkArrivalSizes] = define(
  'UPDATE_BULK_ARRIVAL_ITEMS_SIZE',
  (stops: readonly Ref[]) => stops.map(({ id }) => String(id)),
)
export const [PREPARE_FINISH_BULK_ARRIVE, prepareFinishBulkArrive] = define('PREPARE_FINISH_BULK_ARRIVE')
export const [CLEAN_BULK_ARRIVE_INFO, cleanBulkArriveInfo] = define('CLEAN_BULK_ARRIVE_INFO')
export const [SET_BULK_STOP_CANCEL_TYPE, setBulkStopCancelType] = define(
  'SET_BULK_STOP_CANCEL_TYPE',
  (kind: typeof BULK_STOP_CANCEL_ALL | typeof BULK_STOP_CANCEL_SELECTED) => kind,
)
export const productUnloadActions = createItemCheckingActions('stop', 'productUnload')

export const BULK_STOP_CANCEL_ALL = 'BULK_STOP_CANCEL_ALL'
export const BULK_STOP_CANCEL_SELECTED = 'BULK_STOP_CANCEL_SELECTED'
