import { createSelector } from 'reselect'
import { getDetailLevelFromUserConfiguration } from '../../../configuration/selectors'
import type { Table } from '../../../server/records'
import type { DetailLevel } from '../../recordKinds'
import { LINE_ITEM, ORDER, STOP } from '../../recordKinds'
import type { Id } from '../../records'
import { getRawLineItems, getRawOrders } from '../tables/tables'
import { getTermsOfActiveStops, type StopTerms } from './stopTerms'

/** At which level items are checked: as the company wants it, if the route has records of that level. */
export const getActiveDetailLevel = createSelector(
  [getDetailLevelFromUserConfiguration, getTermsOfActiveStops, getRawOrders, getRawLineItems],
  (configured, stops, allOrders, allLineItems): DetailLevel => {
    const level = configured.toUpperCase()
    if (level === STOP) return STOP
    const hasOne = (ids: readonly Id[] = [], records: Table<object>) => ids.some(id => records[id])
    const hasLineItems = ({ orderIds }: StopTerms) =>
      orderIds.some(id => hasOne(allOrders[id]?.lineItems, allLineItems))
    if (level !== ORDER && stops.some(hasLineItems)) return LINE_ITEM
    return stops.some(({ orderIds }) => hasOne(orderIds, allOrders)) ? ORDER : STOP
  },
)
