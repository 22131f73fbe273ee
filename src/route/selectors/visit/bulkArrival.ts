import { createSelector } from 'reselect'
import { getCancelReasons } from '../../../configuration/selectors'
import { byId } from '../../../server/answers'
import type { RootState } from '../../../store/state'
import { isPageOpen } from '../../../ui/selectors'
import { pickByIds } from '../../../util/collections'
import type { Id } from '../../records'
import { isStopPending } from '../../rules/stopStatus'
import { createCheckedItems } from '../goods/checkedItems'
import { getActiveLineItems, getActiveOrders } from '../orders/pricedOrders'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'
import { getSelectedStop } from '../stops/selectedStop'
import { type GroupedStop, getActiveStops, getDoneStops, getPendingStops } from '../stops/stopRows'
import { stopField } from '../tables/read'
import { getBulkArriveStopKeys } from '../tables/stopFields'

interface StopRow {
  readonly stop: { readonly key: string }
}
/** Whether the stop is chosen to be served together with others. */
export const makeIsStopSelectedForBulkSelector =
  () =>
  (state: RootState, { stop }: StopRow): boolean =>
    getBulkArriveStopKeys(state).includes(stop.key)

const NO_STOPS: readonly GroupedStop[] = []
/** The stops that are served together: each as its row, or alone where it's a later stop of one. */
export const getBulkArriveStops = createSelector(
  [getBulkArriveStopKeys, getActiveStops, getPendingStops, getDoneStops],
  (keys, stops, pending, done): readonly GroupedStop[] => {
    if (keys.length === 0) return NO_STOPS
    const rows = new Map([...done, ...pending].map(row => [row.id, row]))
    return stops
      .filter(({ key }) => keys.includes(key))
      .map(stop => rows.get(stop.id) ?? { ...stop, stopKeys: [stop.key] })
  },
)

/** A customer's several stops are one visit: the first of them stands for it. */
export const onePerVisit = (stops: readonly GroupedStop[]): readonly GroupedStop[] =>
  stops.filter((stop, place) => !stops.slice(0, place).some(({ stopKeys }) => stopKeys.includes(stop.key)))
export const getBulkArriveVisits = createSelector([getBulkArriveStops], onePerVisit)

export const getBulkArriveStopsWithKeyOnly = createSelector([getBulkArriveStops], stops =>
  stops.map(({ key }) => ({ key })),
)
export const getPendingBulkArriveStops = createSelector([getBulkArriveStops], stops =>
  stops.filter(isStopPending),
)
export const hasPendingBulkStops = (state: RootState): boolean => getPendingBulkArriveStops(state).length > 0
export const isAnyBulkStopArrived = (state: RootState): boolean =>
  getBulkArriveStops(state).some(({ actualArrival }) => actualArrival)
export const hasBulkStopSelection = (state: RootState): boolean => getBulkArriveStops(state).length > 0
export const shouldShowProductUnload = hasBulkStopSelection
export const hasMoreThanOneSelectedStop = (state: RootState): boolean => getBulkArriveStops(state).length > 1
export const isOnBulkArrivalMode = (state: RootState): boolean => isPageOpen(state, 'BulkArrivalPage')

interface StopsCancellation {
  readonly stopsKeys: readonly { readonly key: string }[]
  readonly cancelId: Id
}
/** What another app hears of canceled stops: their keys, those of their locations, and that of the reason. */
export function getCanceledStopsDataToIntegration(
  state: RootState,
  { stopsKeys, cancelId }: StopsCancellation,
) {
  const keys = stopsKeys.map(({ key }) => key)
  const stops = getActiveStops(state).filter(({ key }) => keys.includes(key))
  const reason = getCancelReasons(state).find(({ id }) => id === cancelId)
  return [keys, stops.map(({ location }) => location?.key), reason?.key] as const
}

/** The stops whose goods are unloaded now: the selected one when none are served together. */
export const getProductUnloadStops = createSelector(
  [getBulkArriveStops, getSelectedStop],
  (stops, selected): readonly GroupedStop[] =>
    stops.length > 0 || !selected.id ? stops : [selected as GroupedStop],
)
const getProductUnloadOrders = createSelector(
  [getProductUnloadStops, createSelector([getActiveOrders], byId)],
  (stops, orders) => {
    const ids = new Set(stops.flatMap(({ orders = [] }) => orders))
    return pickByIds<PricedOrder>(orders, [...ids])
  },
)
export const getProductUnloadLineItems = createSelector(
  [getProductUnloadOrders, createSelector([getActiveLineItems], byId)],
  (orders, lineItems) => orders.flatMap(order => pickByIds<PricedLineItem>(lineItems, order.lineItems)),
)

export const productUnloadSelectors = createCheckedItems(stopField('productUnload'), {
  getStops: getProductUnloadStops,
  getOrders: getProductUnloadOrders,
  getLineItems: getProductUnloadLineItems,
})
