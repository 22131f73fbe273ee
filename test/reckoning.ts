import { makeOrder } from '../simulator/factory'
import type { LineItem, Order, OrderClass, Sku } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { getDriverCanViewAndReceivePayment } from '../src/configuration/selectors'
import { addMethod, changeAmount, registerPayments } from '../src/payments/changePayments'
import { deliveryDetailActions, selectStop } from '../src/route/actions'
import type { ItemCheckingRow } from '../src/route/itemChecking/rows'
import { SLOTS } from '../src/route/rules/sizes'
import { getOrderPayments, getPendingStops, getSelectedStop } from '../src/route/selectors'
import type { SizeAliasConfigs } from '../src/server/records'
import { checkRow } from '../src/stopService/items/checkRow'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { app, changePhone, route, simulator, startApp, until } from './driverApp'
import type { Dice } from './seeds'
import {
  countAnew,
  countPalletsFirst,
  deliver,
  edit,
  followApp,
  groupOf,
  isSettled,
  logInToRoute,
  openGoods,
  planLine,
  reasonId,
  rowOf,
  sellByWeight,
  sendOut,
} from './visit'

// What a customer gets and owes, by the plan and what the driver says alone, and visits that are drawn by chance.

// What a customer owes

/** By unit. What isn't named is none. */
export type Count = Readonly<Record<string, number>>

/** What the driver counts: a line or, where only whole orders are checked, an order. */
export interface Counted {
  readonly record: LineItem | Order
  readonly order: Order
  got: Count
  /** What nobody has counted goes by the plan, also by a new one. */
  isCounted?: boolean
}

/** Half a cent is one, also where it came out as a tiny bit less. */
export const toCents = (amount: number) => Math.round(Number((amount * 100).toFixed(6))) / 100
export const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0)

export function planOf(record: LineItem | Order): Count {
  const plan: Record<string, number> = {}
  for (const line of 'lineItems' in record ? record.lineItems : [record]) {
    for (const slot of SLOTS) {
      const size = line[`plannedSize${slot}`] ?? line[`plannedPickupSize${slot}`]
      const { key = '' } = line[`size${slot}AliasConfig`] ?? {}
      if (size) plan[key] = (plan[key] ?? 0) + size
    }
  }
  return plan
}

const CASES_PER_PALLET = 60
/** What comes in no cases counts for itself. */
function casesIn(unit: string, { secondaryQty = 1 }: Sku): number {
  if (unit === 'PL') return CASES_PER_PALLET
  return unit === 'UN' ? 1 / secondaryQty : 1
}
export const inCases = (count: Count, { sku }: LineItem) =>
  sum(Object.entries(count).map(([unit, size]) => size * casesIn(unit, sku)))

/** As the record has them in its slots. */
export const inSlots = (count: Count, units: SizeAliasConfigs) =>
  SLOTS.map(slot => count[units[`size${slot}AliasConfig`]?.key ?? ''] ?? 0)

/** The unit price is for the first unit that's planned. */
function casePriceOf(line: LineItem): number | undefined {
  const [unit = ''] = Object.keys(planOf(line))
  return line.unitPrice && line.unitPrice / casesIn(unit, line.sku)
}
/** For all that's planned. Some offices tell only the price of a case, and some none at all. */
export const agreedFor = (line: LineItem) =>
  line.totalPrice ?? toCents((casePriceOf(line) ?? 0) * inCases(planOf(line), line))

function priceOfLine(line: LineItem, got: Count): number {
  const planned = inCases(planOf(line), line)
  const taken = inCases(got, line)
  const agreed = agreedFor(line)
  const casePrice = casePriceOf(line) ?? agreed / planned
  // Whoever takes less loses a discount, but never pays more.
  if (taken < planned) return Math.min(agreed, casePrice * taken)
  // Of a gift only what comes on top is paid.
  if (agreed === 0) return casePrice * (taken - planned)
  return agreed === toCents(casePrice * planned) ? casePrice * taken : (agreed * taken) / planned
}

/** What came of a line, and what it costs. */
export interface Part {
  readonly line: LineItem
  readonly got: Count
  readonly price: number
}

/** Nobody knows what is missing of which line. So it's the same share of each, in each unit. */
function partsOfWholeOrder(order: Order, got: Count): readonly Part[] {
  const all = planOf(order)
  let before = 0
  return order.lineItems.map(line => {
    const plan = planOf(line)
    const taken = Object.fromEntries(
      Object.entries(plan).map(([unit, size]) => [unit, (size * (got[unit] ?? 0)) / (all[unit] ?? 1)]),
    )
    const upToHere = before + (agreedFor(line) * inCases(taken, line)) / inCases(plan, line)
    // In whole cents, which add up to the price of the order.
    const price = toCents(upToHere) - toCents(before)
    before = upToHere
    return { line, got: taken, price }
  })
}

export const partsOf = ({ record, got }: Counted): readonly Part[] =>
  'lineItems' in record
    ? partsOfWholeOrder(record, got)
    : [{ line: record, got, price: toCents(priceOfLine(record, got)) }]

export function priceOf(one: Counted): number {
  const price = toCents(sum(partsOf(one).map(part => part.price)))
  return one.order.orderClass?.pickup ? -price : price
}

/** An order without a payment method isn't paid at the door. What comes back is taken off what is. */
export const isPaidNow = ({ order }: Counted, all: readonly Counted[]) =>
  order.paymentMethod ||
  (order.orderClass?.pickup && all.some(each => each.order.paymentMethod && !each.order.orderClass?.pickup))

// What the office plans

const SOLD = ['still water', 'Cola 2.25', 'Lager 1 L', 'Ice', 'Tannat']
const COLLECTED = ['Empty keg', 'Empty beer', 'Empty cola']

/** At its price. */
function planPricedLine(dice: Dice, name: string): LineItem {
  const line = planLine(dice, name, COLLECTED.includes(name) ? 'plannedPickupSize' : 'plannedSize')
  const { price = 0, tax = 0 } = simulator.data.skuPrices.find(({ sku }) => sku === line.sku) ?? {}
  const casePrice = price * (1 + tax / 100)
  const [unit = ''] = Object.keys(planOf(line))
  return Object.assign(line, {
    unitPrice: Number((casePrice * casesIn(unit, line.sku)).toFixed(4)),
    totalPrice: toCents(casePrice * inCases(planOf(line), line)),
  })
}

/**
 * Not every line costs its price, and not every office tells both what a case costs and the total. With a price list, a
 * case costs what that says, so a part of a rounded total could be a cent off. What a pallet holds only the total says.
 */
function agreeOnPrice(dice: Dice, line: LineItem, hasPriceList: boolean) {
  const { totalPrice = 0 } = line
  const agreements: readonly Partial<LineItem>[] = [
    {},
    { totalPrice: 0, bonusKey: 'GIFT' },
    { totalPrice: toCents(totalPrice * 0.9) },
    { totalPrice: undefined },
    { totalPrice: undefined, unitPrice: undefined },
    hasPriceList ? {} : { unitPrice: undefined },
  ]
  if (!planOf(line).PL) Object.assign(line, agreements[dice(agreements.length)])
}

function planOrder(dice: Dice, orderClass: OrderClass | undefined): Order {
  const names = orderClass?.pickup ? COLLECTED : SOLD
  return makeOrder(simulator.data, {
    orderClass,
    paymentMethod: dice(4) > 0 ? simulator.data.paymentMethods.find(({ key }) => key === 'CARD') : undefined,
    lineItems: names.slice(dice(names.length)).map(name => planPricedLine(dice, name)),
  })
}

/** Goes as planned, until somebody counts it. */
export const startCounting = (
  orders: readonly Order[],
  detailLevel: string | undefined,
): readonly Counted[] =>
  orders.flatMap(order => {
    const records = detailLevel === 'ORDER' ? [order] : order.lineItems
    return records.map(record => ({ record, order, got: planOf(record) }))
  })

/** Two sales, and packaging that comes back. The company counts cases and pieces, or in one of the other ways. */
export function planVisit(
  dice: Dice,
  detailLevel: string | undefined,
  otherWays = [countPalletsFirst, sellByWeight],
): readonly Counted[] {
  const { lookups } = simulator.data
  otherWays[dice(otherWays.length + 1)]?.()
  const hasPriceList = dice(3) > 0
  if (!hasPriceList) {
    // Its only rule is for what comes back.
    const rules = lookups.BillingAppliedRule as { filter: string }[]
    lookups.BillingAppliedRule = rules.filter(({ filter }) => filter !== 'true')
  }
  const [sale, packaging] = lookups.OrderClass
  const sales = [planOrder(dice, sale), planOrder(dice, sale)]
  for (const line of sales.flatMap(({ lineItems }) => lineItems)) agreeOnPrice(dice, line, hasPriceList)
  const [stop] = sendOut('Palermo')
  stop.orders = [...sales, planOrder(dice, packaging)]
  sumUpStop(stop)
  return startCounting(stop.orders, detailLevel)
}

// What happens at the customer's

async function openStop() {
  await until(() => app.read(getPendingStops).length > 0)
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  openGoods()
}

export type Events = Readonly<Record<string, (dice: Dice, one: Counted, all: readonly Counted[]) => unknown>>

export const events: Events = {
  'it is paid by card and in cash': dice => {
    if (!app.read(getDriverCanViewAndReceivePayment)) return
    app.send(openPayments())
    const [card = {}] = app.read(getOrderPayments)
    const cash = simulator.data.paymentMethods.find(({ key }) => key === 'CASH')?.id ?? 0
    app.send(changeAmount(card, dice(Math.ceil(card.amount ?? 1))), addMethod(cash), registerPayments)
  },
  'another phone goes on': async (_dice, _one, all) => {
    deliver()
    await until(isSettled)
    for (const each of all) each.isCounted = true
    await changePhone()
    await logInToRoute()
    await openStop()
  },
  'the app dies': async () => {
    await app.services.saved()
    await startApp()
    await openStop()
  },
}

export const NOTHING: Count = {}
const refuse = (row: ItemCheckingRow) =>
  app.send(deliveryDetailActions.removeItem(row, reasonId('ReasonCode', 'TOO_MUCH')))

export const countingEvents: Events = {
  'the goods are handed over': (_dice, _one, all) => {
    deliver()
    for (const each of all) each.isCounted = true
  },
  'the office plans more': async (dice, one) => {
    const line = one.order.lineItems[dice(one.order.lineItems.length)]
    // Of a whole order that was counted, nobody knows what comes on top. What the driver has sold is the driver's.
    if (!line?.plannedSize1 || ('lineItems' in one.record && one.isCounted) || one.order.newOrder) return
    const before = line.plannedSize1
    line.plannedSize1 += 1 + dice(5)
    // Who takes more pays a little less for each. What a pallet costs must still follow from the total.
    if (planOf(line).PL) line.totalPrice = toCents((casePriceOf(line) ?? 0) * inCases(planOf(line), line))
    else if (line.totalPrice) line.totalPrice = toCents((0.95 * line.totalPrice * line.plannedSize1) / before)
    const stop = route().stops.find(({ orders }) => orders.includes(one.order))
    if (stop) sumUpStop(stop)
    simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
    // The phone before this one hears no more.
    await until(() => simulator.data.notifications.at(-1)?.acknowledged && isSettled())
  },
  'it is another quantity': (dice, one) => {
    const plan = planOf(one.record)
    const got = Object.fromEntries(Object.entries(plan).map(([unit, size]) => [unit, countAnew(dice, size)]))
    // That would be a refusal, or a tick, which goes when the plan changes.
    if (sum(Object.values(got)) === 0 || Object.keys(plan).every(unit => got[unit] === plan[unit])) return
    one.got = got
    one.isCounted = true
    const [quantity1, quantity2, quantity3] = inSlots(got, rowOf(one.record).entity as SizeAliasConfigs)
    edit(one.record, { quantity1, quantity2, quantity3 })
  },
  'it is as planned after all': (_, one) => {
    one.got = planOf(one.record)
    one.isCounted = false
    app.send(checkRow(rowOf(one.record)))
  },
  'it is refused': (_, one) => {
    one.got = NOTHING
    one.isCounted = true
    refuse(rowOf(one.record))
  },
  'all of its group is refused': (_, { record, order }, all) => {
    const isWhole = record === order
    for (const each of all)
      if (isWhole || each.order === order) Object.assign(each, { got: NOTHING, isCounted: true })
    refuse(groupOf(isWhole ? app.read(getSelectedStop).id : order.id))
  },
}

/** One of these, and all that the app does and asks for then. Tells what it was. */
export async function letHappen(
  possible: Events,
  dice: Dice,
  goods: readonly Counted[],
  isReady: () => boolean = isSettled,
): Promise<string> {
  const [name, happen] = Object.entries(possible)[dice(Object.keys(possible).length)] ?? []
  const one = goods[dice(goods.length)]
  if (!happen || !one) throw new Error('Nothing can happen')
  await happen(dice, one, goods)
  await until(isReady)
  for (const each of goods) if (!each.isCounted) each.got = planOf(each.record)
  followApp()
  return `${name} (${one.record.key})`
}
