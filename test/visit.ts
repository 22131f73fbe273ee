import { expect } from 'vitest'
import { makeLineItem } from '../simulator/factory'
import type { CallName } from '../simulator/operations'
import type { LineItem, SizeAlias, Stop } from '../simulator/records'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { hasItemInQueue } from '../src/calls/queue/selectors'
import { undeliverableReasonsActions } from '../src/configuration/actions'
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
import { askForEndingReason } from '../src/stopService/endings/reasons'
import * as taps from '../src/stopService/pages/arriveAndLeave'
import { groupActions } from '../src/stopService/pages/items/rowActions'
import { getRowEntity } from '../src/stopService/pages/items/rowEntity'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { pushNavigation, showPage } from '../src/ui/actions'
import { fixAmountsPopup } from '../src/ui/selectors'
import { add } from '../src/util/decimal'
import { arriveAtStop } from '../src/workflow/pages/stopList/arriveAtStop'
import { app, logIn, route, simulator, until } from './driverApp'
import type { Dice } from './seeds'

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
/** Nobody wants the goods. */
export const takeAllBack = () =>
  app.send(
    askForEndingReason('UndeliverableReasonSelectionPage'),
    undeliverableReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'NO_MONEY')),
    undeliverableReasonsActions.finishItemSelecting(),
  )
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

export function typeWater(cases: number, bottles = 0) {
  const { id } = skuNamed('still water')
  const { units = [] } = app.read(getShortDeliveredLineItemsGroupedBySku).find(each => each.id === id) ?? {}
  const quantities: Readonly<Record<string, number>> = { CS: cases, UN: bottles }
  for (const { name, unit } of units) app.send(typeSoldQuantity(id, name, quantities[unit.key ?? ''] ?? 0))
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

// Companies that count otherwise, and what they plan

/** Pallets, then cases, then pieces, which cost whole cents: only a total says what a pallet costs. */
export function countPalletsFirst() {
  const { SizeAlias, GlobalConfiguration, BillingAppliedRule } = simulator.data.lookups
  const next = { 1: 2, 2: 3, 3: 1 } as const
  for (const unit of SizeAlias) {
    unit.preferredSize = next[unit.preferredSize]
    Object.assign(GlobalConfiguration?.[0] ?? {}, { [`size${unit.preferredSize}AliasConfig`]: unit })
  }
  for (const rule of BillingAppliedRule as { lineItemTaxFormula?: string }[]) {
    rule.lineItemTaxFormula = rule.lineItemTaxFormula?.replace(/(?<=Size)\d/g, slot => `${next[slot as '1']}`)
  }
  for (const each of simulator.data.skuPrices) each.price = 50 * (each.sku.secondaryQty ?? 1)
}

/** Ice is weighed, in the slot in which others have their cases. */
export function sellByWeight() {
  const { lookups, nextId, skus, skuPrices } = simulator.data
  const unit = { key: 'KG', description: 'Kilo', icon: 'vl-weight', sizeDecimalPlaces: 3 }
  const kilos: SizeAlias = { id: nextId('sizeAlias'), ...unit, preferredSize: 1 }
  lookups.SizeAlias.push(kilos)
  for (const sku of skus) sku.tertiaryUnit = undefined
  skuNamed('Ice').baseUnit = kilos
  for (const each of skuPrices) if (each.sku.baseUnit === kilos) each.price = 11.3
}

/** Some cases and, mostly, loose bottles. Pallets only where they're counted first, and not of what brings empties back. */
export function planLine(dice: Dice, name: string, kind: 'plannedSize' | 'plannedPickupSize'): LineItem {
  const sku = skuNamed(name)
  const { baseUnit, secondaryUnit, tertiaryUnit, secondaryQty = 0, secondaryCompound } = sku
  const hasPallets = tertiaryUnit?.preferredSize === 1 && !secondaryCompound
  const loose = secondaryUnit ? dice(2) * dice(secondaryQty) : 1 + dice(12)
  const sizes = [
    [tertiaryUnit, hasPallets ? dice(3) : 0],
    [secondaryUnit, 1 + dice(9)],
    [baseUnit, baseUnit?.key === 'KG' ? (1000 * loose + dice(1000)) / 1000 : loose],
  ] as const
  const planned = sizes.flatMap(([unit, size]) =>
    unit && size ? [[`${kind}${unit.preferredSize}`, size]] : [],
  )
  return makeLineItem(simulator.data, { sku, ...Object.fromEntries(planned) })
}
/** Up to two more than planned, or twice the weight. */
export const countAnew = (dice: Dice, size: number) =>
  Number.isInteger(size) ? dice(size + 3) : dice(Math.round(2000 * size)) / 1000
