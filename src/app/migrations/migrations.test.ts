import { describe, expect, it } from 'vitest'
import type { StoredRecord } from '../../persistence/record'
import { migrate } from './migrate'
import { migrations } from './migrations'

const withTables = (entities: object, others: object = {}) => ({
  route: { entities: { entities }, ...others },
})

/** By the version to which the step leads. */
const steps: readonly [version: number, older: StoredRecord, newer: StoredRecord][] = [
  [
    3,
    { route: { transport: { transportsSelected: [7, 8], other: 1 } } },
    { route: { transport: { transportsSelected: { 7: true, 8: true }, other: 1 } } },
  ],
  [
    4,
    withTables({
      transports: {},
      stops: { 1: { id: 1, orders: [10, 99] }, 2: { id: 2, transport: 5, orders: [20] } },
      orders: { 10: { lineItems: [100, 999] }, 20: { lineItems: [200] } },
      lineItems: { 100: { id: 100, transport: 4 }, 200: { id: 200, transport: 4 } },
    }),
    withTables({
      transports: {},
      stops: { 1: { id: 1, transport: 4, orders: [10, 99] }, 2: { id: 2, transport: 5, orders: [20] } },
      orders: { 10: { lineItems: [100, 999] }, 20: { lineItems: [200] } },
      lineItems: { 100: { id: 100 }, 200: { id: 200 } },
    }),
  ],
  [
    5,
    { queue: { requests: [{ callName: 'arriveStop' }] } },
    { queue: { normalPriorityRequests: [{ callName: 'arriveStop' }], lowerPriorityRequests: {} } },
  ],
  [
    6,
    { ui: { leaveDCPopupVisible: true, startHosPopup: { time: 1 } } },
    {
      ui: {
        startRoutePopup: { isVisible: false },
        startHosPopup: { time: 1, isVisible: false },
        leaveDCPopup: { isVisible: true },
        routeAssignmentPopup: { isVisible: false },
      },
    },
  ],
  [
    7,
    { route: { routeViews: { 1: {} }, dateFilter: 'today', stop: {} } },
    {
      route: { stop: {} },
      routeView: { routeViews: { 1: {} }, dateFilter: 'today', filter: '', routeViewSelected: {} },
    },
  ],
  [
    8,
    withTables({
      stops: { 1: { size1AliasConfig: { id: 3, key: 'CS' }, size2AliasConfig: 4 } },
      manifests: { 1: { size1Alias: { id: 3, icon: 'case' } } },
      sizeAliases: { 3: { id: 3, preferredSize: 1 } },
    }),
    withTables({
      stops: { 1: { size1AliasConfig: 3, size2AliasConfig: 4 } },
      manifests: { 1: { size1Alias: 3 } },
      sizeAliases: { 3: { id: 3, preferredSize: 1, key: 'CS', icon: 'case' } },
    }),
  ],
  [
    9,
    withTables({ skus: { 7: { id: 7, price: 2 }, 8: { id: 8 } } }),
    { route: { entities: { entities: { skus: { 7: { id: 7 }, 8: { id: 8 } } }, skuPrices: { 7: 2 } } } },
  ],
  [
    10,
    withTables({ stops: { 1: { id: 1 } } }, { stop: { selectedStop: 1 } }),
    withTables({ stops: { 1: { id: 1 } } }, { stop: { selectedStop: 1, isDetails: true } }),
  ],
  [
    11,
    withTables({ manifests: { 1: { size1: 4, size2: 0 } } }),
    withTables({ manifests: { 1: { size1: 4, size2: 0, plannedSize1: 4 } } }),
  ],
  [
    12,
    { route: { entities: { stopTypes: [{ id: 5, key: 'D' }] } } },
    withTables({ stopTypes: { 5: { id: 5, key: 'D' } } }),
  ],
  [
    13,
    withTables({ totalOfPaymentsToReturn: 5, selectedPaymentsToReturn: ['cash'] }),
    {
      route: { entities: { entities: {}, totalOfPaymentsToReturn: 5, selectedPaymentsToReturn: ['cash'] } },
    },
  ],
  [
    14,
    withTables({
      orders: { 10: { lineItems: [100, 101, 999] }, 20: {} },
      lineItems: { 100: { totalPrice: 0.1 }, 101: { totalPrice: 0.2 } },
    }),
    withTables({
      orders: { 10: { lineItems: [100, 101, 999], totalPrice: 0.3 }, 20: { totalPrice: 0 } },
      lineItems: { 100: { totalPrice: 0.1 }, 101: { totalPrice: 0.2 } },
    }),
  ],
  [15, { driver: { id: 1, hosTypes: [1] } }, { driver: { id: 1 }, configuration: { hosTypes: [1] } }],
  [
    16,
    { security: { isAuthenticated: true, hasValidSession: false } },
    { security: { isLoggedIn: true, hasValidSession: false } },
  ],
  [17, {}, { queue: { normalPriorityRequests: [], lowerPriorityRequests: {} } }],
  [
    18,
    withTables({ paymentMethods: { 4: { id: 4 } } }),
    { ...withTables({}), paymentMethod: { paymentMethods: { 4: { id: 4 } } } },
  ],
  [
    19,
    {
      ...withTables({ orders: { 10: { totalPrice: 12 } } }),
      paymentMethod: {
        paymentMethods: { 4: { id: 4, key: 'CASH' } },
        paymentMethodsChangedToOrder: { 10: { paymentMethodId: 4 }, 20: { orderPayments: [] } },
      },
    },
    {
      ...withTables({ orders: { 10: { totalPrice: 12 } } }),
      paymentMethod: {
        paymentMethods: { 4: { id: 4, key: 'CASH' } },
        paymentMethodsChangedToOrder: {
          10: { orderPayments: [{ sequence: 1, amount: 12, paymentMethod: { id: 4, key: 'CASH' } }] },
          20: { orderPayments: [] },
        },
      },
    },
  ],
]

describe('a record of an older app', () => {
  it.each(steps)('becomes one of version %i', (version, older, newer) => {
    const before = structuredClone(older)
    expect(migrations.find(step => step.version === version)?.migrate(older)).toEqual(newer)
    expect(older).toEqual(before)
  })

  it('of the very first kind gets tables, and keeps what waits to be sent', () => {
    const lineItem = {
      id: 100,
      transport: { id: 4 },
      sku: { id: 7, price: 2 },
      plannedSize1: 3,
      totalPrice: 6,
    }
    const record = migrate({
      queue: {
        requests: [{ callName: 'arriveStop' }],
        lowerPriorityRequests: [{ callName: 'sendConsignee' }],
      },
      route: { route: { id: 1, stops: [{ id: 1, key: 'S1', orders: [{ id: 10, lineItems: [lineItem] }] }] } },
    }) as { route: { route?: object; entities: { entities: object } }; queue: Record<string, object> }

    expect(record.route.route).toBeUndefined()
    expect(record.route.entities.entities).toMatchObject({
      routes: { 1: { stops: [1], plannedSize1: 3 } },
      stops: { 1: { transport: 4 } },
      orders: { 10: { lineItems: [100], totalPrice: 6 } },
      lineItems: { 100: { sku: 7 } },
    })
    const [[queueId, item] = []] = Object.entries(record.queue.lowerPriorityRequests ?? {})
    expect(record.queue.normalPriorityRequests).toEqual([{ callName: 'arriveStop' }])
    expect(item).toEqual({ callName: 'sendConsignee', args: { queueId } })
  })
})
