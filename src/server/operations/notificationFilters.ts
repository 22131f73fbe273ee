import { ETA_LISTENER_FILTERS, generateSizesFilters } from '../query'
import type { RouteLoadPayload } from './routePayload'

const SIZES = generateSizesFilters('', { withAliasConfig: true })

/** What a notice of the office may have changed. */
export const NOTIFICATION_SYNC_FILTERS = {
  stopFilters: [
    'id',
    'key',
    'projectedArrival',
    'projectedDeparture',
    'plannedSequenceNum',
    'actualSequenceNum',
    'actualArrival',
    'actualDeparture',
    'redeliveryStop.id',
    'cancelCode.id',
    'undeliverableCode.id',
    // Its sums are made anew, each in the slot of its unit.
    'size1AliasConfig.*',
    'size2AliasConfig.*',
    'size3AliasConfig.*',
    ...ETA_LISTENER_FILTERS,
  ],
  routeFilters: ['id', 'key', 'actualArrival', 'actualDeparture', 'actualStart', 'actualComplete', 'status'],
  ordersFilters: ['id', 'number', 'overReasonCode.id', 'shortReasonCode.id', ...SIZES],
  lineItemsFilters: [
    'id',
    'lineItemID',
    'overReasonCode.id',
    'shortReasonCode.id',
    'unitPrice',
    'totalPrice',
    'unitDiscountSize1',
    'unitTaxSize1',
    'unitTaxSize2',
    'unitTaxSize3',
    'disregardInStock',
    ...SIZES,
  ],
} as const satisfies Omit<RouteLoadPayload, 'routeId'>
