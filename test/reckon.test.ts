import { expect, it } from 'vitest'
import { makeLineItem, makeOrder } from '../simulator/factory'
import type { LineItem, Order, OrderClass } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { confirmOrder } from '../src/orders/confirmOrder'
import { addMethod, changeAmount, registerPayments } from '../src/payments/changePayments'
import { deliveryDetailActions, selectStop } from '../src/route/actions'
import type { ItemCheckingRow } from '../src/route/itemChecking/rows'
import {
  getOrderPayments,
  getPendingStops,
  getSelectedStopOrders,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
} from '../src/route/selectors'
import { checkRow } from '../src/stopService/items/checkRow'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { pushNavigation } from '../src/ui/actions'
import { app, changePhone, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { chooseSeeds, createDice, type Dice } from './seeds'
import {
  arrive,
  deliver,
  edit,
  followApp,
  groupOf,
  hasRows,
  isSettled,
  leave,
  logInToRoute,
  openNewOrder,
  reasonId,
  rowOf,
  sendOut,
  skuNamed,
  typeWater,
} from './visit'

// Phone, office and a second phone may agree on a wrong price. So what a customer owes is reckoned here once more, by
// the plan and what the driver says alone. Each visit follows from its seed: `VISITS=1000` tries so many new ones, and
// `SEED=123` repeats one.

startEachTestAnew()

// What a customer owes

/** What doesn't come in cases is loose. */
interface Count {
  readonly cases: number
  readonly loose: number
}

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

const planOf = (record: LineItem | Order): Count => ({
  cases: record.plannedSize1 ?? record.plannedPickupSize1 ?? 0,
  loose: record.plannedSize2 ?? record.plannedPickupSize2 ?? 0,
})
const inCases = ({ cases, loose }: Count, { sku }: LineItem) => cases + loose / (sku.secondaryQty ?? 1)

/** For all that's planned. Some offices tell only the price of a case. */
const agreedFor = (line: LineItem) =>
  line.totalPrice ?? toCents((line.unitPrice ?? 0) * inCases(planOf(line), line))

function priceOfLine(line: LineItem, got: Count): number {
  const planned = inCases(planOf(line), line)
  const taken = inCases(got, line)
  const agreed = agreedFor(line)
  const casePrice = line.unitPrice ?? agreed / planned
  // Whoever takes less loses a discount, but never pays more.
  if (taken < planned) return Math.min(agreed, casePrice * taken)
  // Of a gift only what comes on top is paid.
  return agreed === 0 ? casePrice * (taken - planned) : (agreed * taken) / planned
}

/** Nobody knows what is missing of which line. So it's the same share of each: of its cases, and of what's loose. */
function priceOfWholeOrder(order: Order, got: Count): number {
  const all = planOf(order)
  return sum(
    order.lineItems.map(line => {
      const plan = planOf(line)
      const taken = {
        cases: (plan.cases * got.cases) / (all.cases || 1),
        loose: (plan.loose * got.loose) / (all.loose || 1),
      }
      return (agreedFor(line) * inCases(taken, line)) / inCases(plan, line)
    }),
  )
}

function priceOf({ record, order, got }: Counted): number {
  const price = toCents('lineItems' in record ? priceOfWholeOrder(record, got) : priceOfLine(record, got))
  return order.orderClass?.pickup ? -price : price
}

// What the office plans

const SOLD = ['still water', 'Cola 2.25', 'Lager 1 L', 'Ice', 'Tannat']
const COLLECTED = ['Empty keg', 'Empty beer', 'Empty cola']

function planLine(dice: Dice, name: string): LineItem {
  const sku = skuNamed(name)
  const { secondaryQty: piecesPerCase } = sku
  const cases = piecesPerCase ? 1 + dice(9) : undefined
  const loose = piecesPerCase ? dice(2) * dice(piecesPerCase) || undefined : 1 + dice(12)
  return COLLECTED.includes(name)
    ? makeLineItem(simulator.data, { sku, plannedPickupSize1: cases, plannedPickupSize2: loose })
    : makeLineItem(simulator.data, { sku, plannedSize1: cases, plannedSize2: loose })
}

/**
 * Not every line costs its price, and not every office tells both what a case costs and the total. With a price list, a
 * case costs what that says, so a part of a rounded total could be a cent off.
 */
function agreeOnPrice(dice: Dice, line: LineItem, hasPriceList: boolean) {
  const { totalPrice = 0 } = line
  const agreements: readonly Partial<LineItem>[] = [
    {},
    { totalPrice: 0, bonusKey: 'GIFT' },
    { totalPrice: toCents(totalPrice * 0.9) },
    { totalPrice: undefined },
    hasPriceList ? {} : { unitPrice: undefined },
  ]
  Object.assign(line, agreements[dice(agreements.length)])
}

function planOrder(dice: Dice, orderClass: OrderClass | undefined): Order {
  const names = orderClass?.pickup ? COLLECTED : SOLD
  return makeOrder(simulator.data, {
    orderClass,
    paymentMethod: simulator.data.paymentMethods.find(({ key }) => key === 'CARD'),
    lineItems: names.slice(dice(names.length)).map(name => planLine(dice, name)),
  })
}

/** Two sales, and packaging that comes back. */
function planVisit(dice: Dice, detailLevel: string | undefined): readonly Counted[] {
  const { lookups } = simulator.data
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

const NOTHING: Count = { cases: 0, loose: 0 }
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
    // Who takes more pays a little less for each.
    if (line.totalPrice) line.totalPrice = toCents((0.95 * line.totalPrice * line.plannedSize1) / before)
    const [stop] = route().stops
    if (stop) sumUpStop(stop)
    simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
    // The phone before this one hears no more.
    await until(() => simulator.data.notifications.at(-1)?.acknowledged && isSettled())
  },
  'it is another quantity': (dice, one) => {
    const plan = planOf(one.record)
    const cases = plan.cases && dice(plan.cases + 3)
    const loose = plan.loose && dice(plan.loose + 3)
    // That would be a refusal, or a tick, which goes when the plan changes.
    if (cases + loose === 0 || (cases === plan.cases && loose === plan.loose)) return
    one.got = { cases, loose }
    one.isCounted = true
    edit(one.record, { quantity1: cases, quantity2: loose, quantity3: 0 })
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
  const expectPrice = (price: number, sold = 0) =>
    expect(price, happened.join(', ')).toBeCloseTo(sum(goods.map(priceOf)) + sold)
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
  const sold = 400
  await openNewOrder()
  typeWater(1)
  app.send(confirmOrder)
  await until(() => app.read(getSelectedStopOrders).some(({ newOrder }) => newOrder) && isSettled())
  followApp()
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  expectPrice(app.read(getTotalAmount), sold)
  await changePhone()
  await logInToRoute()
  await until(isSettled)
  expectPrice(app.read(getTotalAmount), sold)
})
