import { expect, it } from 'vitest'
import { makeOrder } from '../simulator/factory'
import type { LineItem, Order, OrderClass, Sku } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { confirmOrder } from '../src/orders/confirmOrder'
import { addMethod, changeAmount, registerPayments } from '../src/payments/changePayments'
import { deliveryDetailActions, selectStop } from '../src/route/actions'
import type { ItemCheckingRow } from '../src/route/itemChecking/rows'
import { SLOTS } from '../src/route/rules/sizes'
import {
  getOrderPayments,
  getPendingStops,
  getSelectedStopOrders,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
} from '../src/route/selectors'
import type { SizeAliasConfigs } from '../src/server/records'
import { checkRow } from '../src/stopService/items/checkRow'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { pushNavigation } from '../src/ui/actions'
import { app, changePhone, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { chooseSeeds, createDice, type Dice } from './seeds'
import {
  arrive,
  countAnew,
  countPalletsFirst,
  deliver,
  edit,
  followApp,
  groupOf,
  hasRows,
  isSettled,
  leave,
  logInToRoute,
  openNewOrder,
  planLine,
  reasonId,
  rowOf,
  sellByWeight,
  sendOut,
  skuNamed,
  typeWater,
} from './visit'

// Phone, office and a second phone may agree on a wrong price. So what a customer owes is reckoned here once more, by
// the plan and what the driver says alone. Each visit follows from its seed: `VISITS=1000` tries so many new ones, and
// `SEED=123` repeats one.

startEachTestAnew()

// What a customer owes

/** By unit. What isn't named is none. */
type Count = Readonly<Record<string, number>>

/** What the driver counts: a line or, where only whole orders are checked, an order. */
interface Counted {
  readonly record: LineItem | Order
  readonly order: Order
  got: Count
  /** What nobody has counted goes by the plan, also by a new one. */
  isCounted?: boolean
}

/** Half a cent is one, also where it came out as a tiny bit less. */
const toCents = (amount: number) => Math.round(Number((amount * 100).toFixed(6))) / 100
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0)

function planOf(record: LineItem | Order): Count {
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
const inCases = (count: Count, { sku }: LineItem) =>
  sum(Object.entries(count).map(([unit, size]) => size * casesIn(unit, sku)))

/** The unit price is for the first unit that's planned. */
function casePriceOf(line: LineItem): number | undefined {
  const [unit = ''] = Object.keys(planOf(line))
  return line.unitPrice && line.unitPrice / casesIn(unit, line.sku)
}
/** For all that's planned. Some offices tell only the price of a case, and some none at all. */
const agreedFor = (line: LineItem) =>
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

/** Nobody knows what is missing of which line. So it's the same share of each, in each unit. */
function priceOfWholeOrder(order: Order, got: Count): number {
  const all = planOf(order)
  return sum(
    order.lineItems.map(line => {
      const plan = planOf(line)
      const taken = Object.entries(plan).map(([unit, size]) => [
        unit,
        (size * (got[unit] ?? 0)) / (all[unit] ?? 1),
      ])
      return (agreedFor(line) * inCases(Object.fromEntries(taken), line)) / inCases(plan, line)
    }),
  )
}

function priceOf({ record, order, got }: Counted): number {
  const price = toCents('lineItems' in record ? priceOfWholeOrder(record, got) : priceOfLine(record, got))
  return order.orderClass?.pickup ? -price : price
}

/** An order without a payment method isn't paid at the door. What comes back is taken off what is. */
const isPaidNow = ({ order }: Counted, all: readonly Counted[]) =>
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

/** Two sales, and packaging that comes back. */
function planVisit(dice: Dice, detailLevel: string | undefined): readonly Counted[] {
  const { lookups } = simulator.data
  ;[countPalletsFirst, sellByWeight][dice(3)]?.()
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
  return stop.orders.flatMap(order => {
    const records = detailLevel === 'ORDER' ? [order] : order.lineItems
    return records.map(record => ({ record, order, got: planOf(record) }))
  })
}

// What happens at the customer's

async function openStop() {
  await until(() => app.read(getPendingStops).length > 0)
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
}

type Events = Readonly<Record<string, (dice: Dice, one: Counted, all: readonly Counted[]) => unknown>>

const events: Events = {
  'it is paid by card and in cash': dice => {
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

const NOTHING: Count = {}
const refuse = (row: ItemCheckingRow) =>
  app.send(deliveryDetailActions.removeItem(row, reasonId('ReasonCode', 'TOO_MUCH')))

const countingEvents: Events = {
  'the goods are handed over': (_dice, _one, all) => {
    deliver()
    for (const each of all) each.isCounted = true
  },
  'the office plans more': async (dice, one) => {
    const line = one.order.lineItems[dice(one.order.lineItems.length)]
    // Of a whole order that was counted, nobody knows what comes on top.
    if (!line?.plannedSize1 || ('lineItems' in one.record && one.isCounted)) return
    const before = line.plannedSize1
    line.plannedSize1 += 1 + dice(5)
    // Who takes more pays a little less for each. What a pallet costs must still follow from the total.
    if (planOf(line).PL) line.totalPrice = toCents((casePriceOf(line) ?? 0) * inCases(planOf(line), line))
    else if (line.totalPrice) line.totalPrice = toCents((0.95 * line.totalPrice * line.plannedSize1) / before)
    const [stop] = route().stops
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
    const units = rowOf(one.record).entity as SizeAliasConfigs
    const [quantity1, quantity2, quantity3] = SLOTS.map(
      slot => got[units[`size${slot}AliasConfig`]?.key ?? ''] ?? 0,
    )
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
    refuse(groupOf(isWhole ? route().stops[0]?.id : order.id))
  },
}

it.each(chooseSeeds(9, process.env.VISITS))('a customer pays for what they got: visit %s', async seed => {
  const dice = createDice(seed)
  const detailLevel = ['LINEITEM', 'ORDER', 'STOP'][seed % 3]
  simulator.control.configure({ detailLevel })
  const goods = planVisit(dice, detailLevel)
  await logInToRoute()
  arrive()

  const happened = [detailLevel]
  const expectPrice = (price: number, of = goods, sold = 0) =>
    expect(price, happened.join(', ')).toBeCloseTo(sum(of.map(priceOf)) + sold)
  // A stop that's known only as a whole has nothing to count.
  const isCounted = detailLevel !== 'STOP'
  const possible = Object.entries(isCounted ? { ...events, ...countingEvents } : events)
  const isReady = () => isSettled() && (hasRows() || !isCounted)
  await until(isReady)
  expectPrice(app.read(getTotalAmountOfSelectedStop))
  for (let step = 0; step < 5; step++) {
    const [name, happen] = possible[dice(possible.length)] ?? []
    const one = goods[dice(goods.length)]
    if (!happen || !one) throw new Error('Nothing can happen')
    happened.push(`${name} (${one.record.key})`)
    await happen(dice, one, goods)
    await until(isReady)
    for (const each of goods) if (!each.isCounted) each.got = planOf(each.record)
    followApp()
    expectPrice(app.read(getTotalAmountOfSelectedStop))
  }

  // A case of water from the truck.
  const sold = simulator.data.skuPrices.find(({ sku }) => sku === skuNamed('still water'))?.price
  await openNewOrder()
  typeWater(1)
  app.send(confirmOrder)
  await until(() => app.read(getSelectedStopOrders).some(({ newOrder }) => newOrder) && isSettled())
  followApp()
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  const paid = goods.filter(each => isPaidNow(each, goods))
  expectPrice(app.read(getTotalAmount), paid, sold)
  await changePhone()
  await logInToRoute()
  await until(isSettled)
  expectPrice(app.read(getTotalAmount), paid, sold)
})
