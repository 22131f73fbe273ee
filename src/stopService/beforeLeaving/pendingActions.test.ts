import { describe, expect, it } from 'vitest'
import { stateWith } from '../../app/testState'
import { selectStop } from '../../route/actions'
import type { OrderPaymentsChange } from '../../route/paymentMethod/reducer'
import type { Table } from '../../route/records'
import { getPendingBulkArriveStops } from '../../route/selectors'
import type { StopState } from '../../route/stop/state'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import type { UserConfiguration } from '../../server/configurationRecords'
import type { StopRecord } from '../../server/records'
import { findMissingInGroup, shouldDisableDepartAllStopsButton } from './bulkDeparture'
import { shouldEnableDeliverButton } from './goods'
import { getPendingActions, shouldEnableDepartStopButton } from './pendingActions'

// The rules as they are once every part of the app is there.

const empty = stateWith({})
const actualArrival = '2024-05-10T08:00:00.000Z'

interface Case {
  readonly stop?: Partial<StopRecord>
  readonly otherStop?: Partial<StopRecord>
  readonly pages?: Partial<StopState>
  /** By order. */
  readonly payments?: Table<OrderPaymentsChange>
  readonly isOffDuty?: boolean
  readonly config?: UserConfiguration
}

/** The driver is at the stop S1, which has the line item 100. */
function at({ stop, otherStop, pages, payments = {}, isOffDuty, config }: Case) {
  const stops = [makeStop(1, { actualArrival, ...stop }), makeStop(2, otherStop)]
  const route = reduceAll(undefined, load(makeRoute(stops)), selectStop({ id: 1, key: 'S1' }))
  return stateWith({
    route: { ...route, stop: { ...route.stop, ...pages } },
    driver: { ...empty.driver, status: isOffDuty ? 'OFF_DUTY' : 'ON_DUTY' },
    configuration: { ...empty.configuration, userConfiguration: { detailLevel: 'LINEITEM', ...config } },
    paymentMethod: {
      paymentMethods: { 4: { id: 4, description: 'Check', askPaymentDocument: '2' } },
      paymentMethodsChangedToOrder: payments,
    },
  })
}
const deliveryDetail = (currentValidations: StopState['deliveryDetail']['currentValidations']) => ({
  deliveryDetail: { ...empty.route.stop.deliveryDetail, currentValidations },
})
const checked = deliveryDetail({ LINE_ITEM_100: true })
const signed = { stopSignatureById: { 1: { fileRaw: 'data:', signatureHashCode: 'x' } } }
const orderPayments = [{ amount: 20, paymentMethod: { id: 4 } }]
const CHECKED_DELIVERIES = { confirmDeliveriesBeforeDepart: true }
const SIGNATURE = { mandatorySignature: true }
const EXPLAINED = { mandatoryReasonForDelivery: true }

describe('what is still to be done before the driver leaves', () => {
  it.each<[string, Case, object]>([
    ['a bank check', {}, { registerCheck: false, onDuty: true }],
    [
      'a bank check that the office receives',
      { config: { driverCanViewAndReceivePayment: false } },
      { onDuty: true },
    ],
    [
      'its data are there',
      { stop: { orders: [makeOrder(10, { orderPayments })] } },
      { registerCheck: true, onDuty: true },
    ],
    [
      'the number of a check that the driver registered',
      { payments: { 10: { orderPayments: [{ amount: 20, paymentMethod: { id: 4 } }] } } },
      { registerCheck: false, onDuty: true },
    ],
    [
      'a part of what is to be paid',
      {
        payments: { 10: { orderPayments: [{ amount: 5, paymentMethod: { id: 4 }, documentKey: '1' }] } },
        config: { allowMultiplePaymentMethods: true },
      },
      { amountRemaining: false, onDuty: true },
    ],
    ['nothing to pay', { stop: { orders: [] } }, { onDuty: true }],
    ['no duty', { stop: { orders: [] }, isOffDuty: true }, { onDuty: false }],
    [
      'duty begins with the route',
      { stop: { orders: [] }, isOffDuty: true, config: { startHosOnStartRoute: true } },
      {},
    ],
    ['a signature', { stop: { orders: [] }, config: SIGNATURE }, { onDuty: true, signature: false }],
    ['signed', { stop: { orders: [] }, pages: signed, config: SIGNATURE }, { onDuty: true, signature: true }],
    [
      'a reason not to sign',
      { stop: { orders: [], signatureReasonCode: { id: 3 } }, config: SIGNATURE },
      { onDuty: true, signature: true },
    ],
    [
      'nobody to sign',
      { stop: { orders: [], stopType: { id: 6, type: 'DEPOT' } }, config: SIGNATURE },
      { onDuty: true, signature: true },
    ],
    [
      'unchecked items',
      { config: CHECKED_DELIVERIES },
      { registerCheck: false, onDuty: true, destailAllItems: false },
    ],
    [
      'checked items',
      { config: CHECKED_DELIVERIES, pages: checked },
      { registerCheck: false, onDuty: true, destailAllItems: true },
    ],
    [
      'items without the reason that they must have',
      { config: { mandatoryReasonForDelivery: true } },
      { registerCheck: false, onDuty: true, destailAllItems: false },
    ],
  ])('%s', (_, stop, actions) => {
    const state = at(stop)
    expect(getPendingActions(state)).toEqual(actions)
    expect(shouldEnableDepartStopButton(state)).toBe(Object.values(actions).every(Boolean))
  })
})

describe('the driver can deliver', () => {
  it.each<[string, Case, boolean]>([
    ['at once', {}, true],
    ['on duty only', { isOffDuty: true }, false],
    ['not where the driver only looks', { stop: { actualArrival: undefined } }, false],
    ['not twice', { stop: { actualArrival, actualDeparture: actualArrival } }, false],
    ['what is checked', { config: CHECKED_DELIVERIES }, false],
    ['what has the reason that it must have', { config: { mandatoryReasonForDelivery: true } }, false],
    ['what needs none', { config: { mandatoryReasonForPickup: true } }, true],
    [
      'after checking all',
      { config: { ...CHECKED_DELIVERIES, mandatoryReasonForDelivery: true }, pages: checked },
      true,
    ],
  ])('%s', (_, stop, canDeliver) => {
    expect(shouldEnableDeliverButton(at(stop))).toBe(canDeliver)
  })
})

describe('stops that are served together', () => {
  const bulk = { bulkArrivalStops: ['S1', 'S2'], arriveAllDate: actualArrival }
  const signature = { fileRaw: 'data:', signatureHashCode: 'x' }
  const onTruck = (id: number) => ({ location: { id: 900 }, transport: { id, key: `T${id}` }, actualArrival })
  const givenUp = { actualDeparture: actualArrival, undeliverableCode: { id: 3 } }
  const SIGN = 'stop.signature'
  const CHECK = 'driver.deliveredproducts'
  const half = { orders: [makeOrder(10, { lineItems: [makeLineItem(100), makeLineItem(101)] })] }

  it.each<[string, Case, readonly (string | undefined)[]]>([
    ['signed for one by one', { config: SIGNATURE, pages: signed }, [undefined, SIGN]],
    [
      'all signed for',
      { config: SIGNATURE, pages: { stopSignatureById: { 1: signature, 2: signature } } },
      [undefined, undefined],
    ],
    ...[1, 2].map((id): [string, Case, undefined[]] => [
      `a customer of two trucks, who signs once, at stop ${id}`,
      {
        config: SIGNATURE,
        pages: { stopSignatureById: { [id]: signature } },
        stop: onTruck(1),
        otherStop: onTruck(2),
      },
      [undefined, undefined],
    ]),
    [
      'one at which nothing was delivered',
      { config: SIGNATURE, pages: signed, otherStop: givenUp },
      [undefined],
    ],
    ['each delivery with a reason', { config: EXPLAINED, pages: checked }, [undefined, CHECK]],
    ['each delivery confirmed', { config: CHECKED_DELIVERIES, pages: checked }, [undefined, CHECK]],
    ['half an order confirmed', { config: CHECKED_DELIVERIES, pages: checked, stop: half }, [CHECK, CHECK]],
    [
      'refused goods',
      { config: CHECKED_DELIVERIES, pages: deliveryDetail({ LINE_ITEM_100: 8, LINE_ITEM_200: false }) },
      [undefined, undefined],
    ],
    [
      'orders that are confirmed as such',
      { config: { ...CHECKED_DELIVERIES, detailLevel: 'ORDER' }, pages: deliveryDetail({ ORDER_10: true }) },
      [undefined, CHECK],
    ],
    [
      'nothing to confirm where only whole stops are known',
      { config: { ...CHECKED_DELIVERIES, ...EXPLAINED, detailLevel: 'STOP' } },
      [undefined, undefined],
    ],
    ['goods before the signature', { config: { ...CHECKED_DELIVERIES, ...SIGNATURE } }, [CHECK, CHECK]],
  ])('say what each of them lacks: %s', (_, { pages, ...stops }, missing) => {
    const state = at({ ...stops, pages: { ...bulk, ...pages } })
    expect(getPendingBulkArriveStops(state).map(stop => findMissingInGroup(state, stop))).toEqual(missing)
    expect(shouldDisableDepartAllStopsButton(state)).toBe(missing.some(Boolean))
  })
})
