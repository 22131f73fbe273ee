import type { BillingAppliedRule } from '../src/server/operations/documents'
import type {
  LineItemRecord,
  OrderRecord,
  RouteRecord,
  SizeAliasRecord,
  SkuRecord,
  StopRecord,
} from '../src/server/records'

// A route as the server answers it, as big as it's asked for. Its ids are as large as a server's.

const CASES: SizeAliasRecord = { id: 90_001, key: 'CS', description: 'Cases', preferredSize: 1 }
const UNITS: SizeAliasRecord = { id: 90_002, key: 'UN', description: 'Units', preferredSize: 2 }
const ORGANIZATION = { id: 31, key: 'ACME', description: 'Acme Drinks' }

/** Three orders have twenty line items between them. */
const LINES_PER_ORDER = [7, 7, 6] as const
const SKUS = 400

const makeSku = (number: number): SkuRecord => ({
  id: 70_000 + number,
  key: String(number).padStart(18, '0'),
  description: `Sparkling water ${number}, 12 bottles of 0.5 l`,
  brand: `Brand ${number % 25}`,
  organization: ORGANIZATION,
  baseUnit: UNITS,
  secondaryUnit: CASES,
  secondaryQty: 12,
})
const skus = Array.from({ length: SKUS }, (_, number) => makeSku(number))

const makeLineItem = (number: number): LineItemRecord => {
  const [slot, unit] = number % 4 === 0 ? ([2, UNITS] as const) : ([1, CASES] as const)
  const quantity = 1 + (number % 9)
  return {
    id: 63_000_000 + number,
    lineItemID: String(number),
    sku: skus[(number * 7) % SKUS],
    [`plannedSize${slot}`]: quantity,
    [`size${slot}AliasConfig`]: unit,
    unitPrice: 4.35,
    totalPrice: Math.round(quantity * 435) / 100,
    unitTaxSize1: 0.35,
  }
}

const makeOrder = (number: number): OrderRecord => {
  const count = LINES_PER_ORDER[number % 3] ?? 0
  const first = Math.floor(number / 3) * 20 + (number % 3) * 7
  return {
    id: 52_000_000 + number,
    number: `SO-${number}`,
    paymentMethod: { id: 41 + (number % 3) },
    orderClass: { id: 45, key: 'SALE', description: 'Sale' },
    lineItems: Array.from({ length: count }, (_, index) => makeLineItem(first + index)),
  }
}

const at = (minutes: number) => new Date(Date.UTC(2024, 4, 10, 6, minutes)).toISOString()

const makeStop = (number: number, orderCount: number): StopRecord => ({
  id: 48_000_000 + number,
  key: `STOP-${number}`,
  plannedSequenceNum: number + 1,
  plannedArrival: at(number * 3),
  plannedDeparture: at(number * 3 + 2),
  projectedArrival: at(number * 3),
  projectedDeparture: at(number * 3 + 2),
  stopType: { id: 51, key: 'DEL', type: 'DELIVERY', description: 'Delivery' },
  location: {
    id: 81_000_000 + number,
    key: `C${number}`,
    description: `Customer ${number}`,
    addressLine1: `${number} Long Street`,
    zipCode: '10115',
    city: 'Springfield',
    latitude: 45 + (number % 100) / 1000,
    longitude: 7 + (number % 97) / 1000,
    organization: ORGANIZATION,
    consignees: [{ id: 82_000_000 + number, name: 'Ann Miller', jobTitle: 'Manager' }],
  },
  orders: Array.from({ length: orderCount }, (_, index) => makeOrder(number * orderCount + index)),
})

/** The usual one has 300 stops, 1,500 orders and 10,000 line items. */
export const makeBigRoute = (stopCount = 300, ordersPerStop = 5): RouteRecord => ({
  id: 47_000_001,
  key: 'R-2024-05-10',
  status: 'DEPARTED_ORIGIN',
  totalStops: stopCount,
  organization: ORGANIZATION,
  stops: Array.from({ length: stopCount }, (_, number) => makeStop(number, ordersPerStop)),
})

/** The one that applies comes last. */
export const billingRules: readonly BillingAppliedRule[] = [
  ...[1, 2, 3, 4, 5, 6].map(id => ({
    id,
    billingAppliedRuleType: 'ORDER',
    filter: `orderClass.key === 'CLASS${id}' && allOrdersOfStop.length > ${id}`,
    consolidation: 'CREDIT',
  })),
  { id: 7, billingAppliedRuleType: 'ORDER', filter: 'orderClass.pickup', consolidation: 'CREDIT' },
  { id: 8, billingAppliedRuleType: 'ORDER', filter: 'true', consolidation: 'DEBIT' },
  {
    id: 9,
    billingAppliedRuleType: 'DOCUMENT',
    filter: 'true',
    lineItemTaxFormula: 'lineItem.unitPrice * unid',
  },
]
