import { expect } from 'vitest'
import type { CallName } from '../simulator/operations'
import type { LineItem, Stop } from '../simulator/records'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { hasItemInQueue } from '../src/calls/queue/selectors'
import { getDeliveryReasonCodes } from '../src/configuration/selectors'
import { typeSoldQuantity } from '../src/orders/typeQuantity'
import { asksForCheck, changeAmount, registerPayments, savePayment } from '../src/payments/changePayments'
import { correctPayments } from '../src/payments/FixAmountsPopup'
import type { IntegrationMessage } from '../src/platform/phone/integration'
import {
  checkPricesAfterEditItem,
  deliverItems,
  deliveryDetailActions,
  setCurrentOrderClassId,
} from '../src/route/actions'
import type { ItemCheckingRow, ItemEdit } from '../src/route/itemChecking/rows'
import {
  getAmountRemaining,
  getCurrentOrderClass,
  getOrderPayments,
  getPendingStops,
  getSelectedStop,
  getShortDeliveredLineItemsGroupedBySku,
  isLoadingDeliver,
} from '../src/route/selectors'
import {
  openNextPendingAction,
  shouldEnableDepartStopButton,
} from '../src/stopService/beforeLeaving/pendingActions'
import * as taps from '../src/stopService/pages/arriveAndLeave'
import { groupActions } from '../src/stopService/pages/items/rowActions'
import { getRowEntity } from '../src/stopService/pages/items/rowEntity'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { pushNavigation, showPage } from '../src/ui/actions'
import { fixAmountsPopup } from '../src/ui/selectors'
import { add } from '../src/util/decimal'
import { arriveAtStop } from '../src/workflow/pages/stopList/arriveAtStop'
import { app, logIn, route, simulator, until } from './driverApp'

// What the driver does at a customer's, as the screens send it.

/** What the route needs has come too: the configuration may take longer than the route. */
export async function logInToRoute() {
  await logIn(app, simulator)
  await until(() => app.page() === 'StopListPage' || app.page() === 'TransportSelectionPage')
  await until(
    () =>
      app.read(getDeliveryReasonCodes).length > 0 &&
      app.read(({ neededCalls }) => Object.keys(neededCalls).length === 0),
  )
}

/** The driver is under way to some customers of the day, but hasn't logged in yet. */
export function sendOut(...customers: readonly string[]) {
  const visits = route().stops.filter(({ location }) =>
    customers.some(name => location?.description.includes(name)),
  )
  const load = visits[0]?.transport
  Object.assign(route(), {
    status: 'DEPARTED_ORIGIN',
    stops: visits,
    manifests: route().manifests.filter(({ transport }) => transport === load),
  })
  return visits as [Stop, Stop]
}
export async function drive(...customers: readonly string[]) {
  const visits = sendOut(...customers)
  await logInToRoute()
  app.send(showPage('StopListPage'))
  return visits
}

export const isSent = () => !app.read(hasItemInQueue)
/** Nor is anything being worked out, or asked for. */
export const isSettled = () => isSent() && !app.read(isLoadingDeliver) && !app.read(hasPendingRequests)
export const received = (...calls: readonly CallName[]) =>
  simulator.received.filter(({ call, status }) => status === 200 && calls.some(name => name === call))

/** At the next stop. */
export const arrive = () =>
  app.send(({ state }) => {
    const [stop] = getPendingStops(state)
    if (!stop) throw new Error('No stop')
    return arriveAtStop(stop)
  })
export const leave = () => app.send(taps.leave)
export const startService = () => app.send(taps.startService)
export const deliver = () => app.send(({ state }) => deliverItems(getSelectedStop(state).id ?? 0))

export const hasRows = () => app.read(deliveryDetailSelectors.getItems).length > 0
export async function arriveAndLook() {
  arrive()
  await until(hasRows)
}

/** Does what the app asks for, until the driver could leave. Only a customer who pays by check has a number to type. */
export function followApp() {
  const getPayment = () => app.read(getOrderPayments)[0] ?? {}
  for (let tap = 0; tap < 6; tap++) {
    if (app.read(fixAmountsPopup.isVisible)) app.send(correctPayments)
    else if (app.page() !== 'MultiplePaymentMethodsPage') {
      if (app.read(shouldEnableDepartStopButton)) return
      app.send(openNextPendingAction)
    }
    if (app.page() !== 'MultiplePaymentMethodsPage') continue
    app.send(changeAmount(getPayment(), add(getPayment().amount, app.read(getAmountRemaining))))
    const payment = getPayment()
    if (app.read(state => asksForCheck(state, payment))) {
      expect(route().stops[0]?.orders[0]?.paymentMethod?.key).toBe('CHECK')
      app.send(savePayment({ ...payment, documentKey: '4711' }))
    }
    app.send(registerPayments)
  }
  throw new Error(`The driver can't leave: ${app.pages()}`)
}

export const groupOf = (id = 0): ItemCheckingRow => {
  const group = app.read(deliveryDetailSelectors.getGroups).find(({ entity }) => entity.id === id)
  if (!group) throw new Error(`No group ${id}`)
  return group
}
export const rowOf = (item?: Pick<LineItem, 'id'>): ItemCheckingRow => {
  const row = app.read(deliveryDetailSelectors.getItems).find(({ entity }) => entity.id === item?.id)
  if (!row) throw new Error(`No row ${item?.id}`)
  return row
}
export const edit = (item: Pick<LineItem, 'id'> | undefined, validation: ItemEdit) =>
  app.send(pushNavigation('EditItemDetailsPage'), checkPricesAfterEditItem(rowOf(item), validation))

export const reasonId = (list: 'CancelCode' | 'ReasonCode' | 'UndeliverableCode', key: string) => {
  const reasons = simulator.data.lookups[list] as readonly { readonly id: number; readonly key: string }[]
  const reason = reasons.find(each => each.key === key)
  if (!reason) throw new Error(`No ${key}`)
  return reason.id
}

export const linesOf = (stop: Stop) => stop.orders.flatMap(({ lineItems }) => lineItems)

export const skuNamed = (description: string) => {
  const sku = simulator.data.skus.find(each => each.description?.includes(description))
  if (!sku) throw new Error(`No ${description}`)
  return sku
}
export const classNamed = (key: string) =>
  simulator.data.lookups.OrderClass?.find(each => (each as { key?: string }).key === key)?.id

/** Cases are typed in the second field where there are several. */
export function typeWater(cases: number, bottles = 0) {
  const { id } = skuNamed('still water')
  const { units = [] } = app.read(getShortDeliveredLineItemsGroupedBySku).find(each => each.id === id) ?? {}
  for (const { name, slot } of units) app.send(typeSoldQuantity(id, name, slot === 1 ? cases : bottles))
}
export async function openNewOrder() {
  app.send(pushNavigation('AddOrderPage'), setCurrentOrderClassId(classNamed('SALE')))
  const { id: water } = skuNamed('still water')
  await until(
    () =>
      app.read(getCurrentOrderClass).id &&
      app.read(getShortDeliveredLineItemsGroupedBySku).some(({ id }) => id === water),
  )
}

export const openGoods = () =>
  app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
export const findSold = () =>
  app.read(deliveryDetailSelectors.getGroups).find(row => getRowEntity(row).newOrder)
export async function deleteSale() {
  openGoods()
  await until(findSold)
  const group = findSold()
  const remove = groupActions.find(({ key }) => key === 'delete')
  app.send(group ? (remove?.tap({ group }) ?? []) : [])
  await until(() => !findSold() && isSettled())
}

/** Another app on the phone speaks. The app asks when it comes back to the front. */
export function say(message: IntegrationMessage) {
  app.phone.controls.leaveMessage(message)
  app.phone.controls.resume()
}
