import { expect, it } from 'vitest'
import { makeOrder } from '../simulator/factory'
import type { LineItem, Order, OrderClass, Sku, Stop } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { redeliveryReasonsActions } from '../src/configuration/actions'
import { getAllBillingsPlannedForRoute } from '../src/documents/selfBilling/entries'
import { confirmOrder } from '../src/orders/confirmOrder'
import { announceCloneStop, deliveryDetailActions, selectStop } from '../src/route/actions'
import type { SizeSlot } from '../src/route/records'
import { SLOTS } from '../src/route/rules/sizes'
import { getDamagedItemsForStock, getPendingStops, intactItemsTabSelectors } from '../src/route/selectors'
import type { SizeAliasConfigs } from '../src/server/records'
import { askForEndingReason } from '../src/stopService/endings/reasons'
import { checkRow } from '../src/stopService/items/checkRow'
import { pushNavigation } from '../src/ui/actions'
import { add } from '../src/util/decimal'
import { app, changePhone, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { chooseSeeds, createDice, type Dice } from './seeds'
import {
  arrive,
  countAnew,
  countPalletsFirst,
  deliver,
  edit,
  followApp,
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
  takeAllBack,
  typeWater,
} from './visit'

// The driver is billed for what is missing on the truck in the evening. So what should be there is reckoned here once
// more, by the plan and what the driver says alone. Each day follows from its seed: `VISITS=300` tries so many new ones,
// and `SEED=123` repeats one.

startEachTestAnew()

// What is on the truck

/** By slot. */
type Quantity = readonly number[]
const NOTHING: Quantity = [0, 0, 0]

/** What a customer gets or gives back. */
interface Counted {
  readonly line: LineItem
  readonly order: Order
  got: Quantity
  broken: Quantity
}

const planOf = ({ line }: Pick<Counted, 'line'>): Quantity =>
  SLOTS.map(slot => line[`plannedSize${slot}`] ?? line[`plannedPickupSize${slot}`] ?? 0)
const isPickup = ({ order }: Counted) => Boolean(order.orderClass?.pickup)
const linesOf = ({ orders }: Pick<Stop, 'orders'>) =>
  orders.flatMap(order =>
    order.lineItems.map((line): Counted => ({ line, order, got: planOf({ line }), broken: NOTHING })),
  )

type Pieces = readonly [sku: Sku, count: number]

function toPieces(sku: Sku, units: SizeAliasConfigs, sizes: Quantity): Pieces {
  const { secondaryQty = 1 } = sku
  const piecesBy: Readonly<Record<string, number>> = { CS: secondaryQty, PL: 60 * secondaryQty }
  const piecesIn = (slot: SizeSlot) => piecesBy[units[`size${slot}AliasConfig`]?.key ?? ''] ?? 1
  return [sku, SLOTS.reduce((total, slot) => total + (sizes[slot - 1] ?? 0) * piecesIn(slot), 0)]
}

/** By product. Crates are counted with the full bottles alone. */
function sumUp(all: readonly Pieces[]) {
  const goods: Record<string, number> = {}
  for (const [{ description }, count] of all) goods[description] = add(goods[description], count)
  return Object.fromEntries(
    Object.entries(goods).filter(([name, count]) => count !== 0 && !name.startsWith('Crate')),
  )
}

const loadFor = (one: Counted) => (isPickup(one) ? [] : [toPieces(one.line.sku, one.line, planOf(one))])

/** For each full bottle that goes by the bottle an empty one comes. */
function changeBy(one: Counted): readonly Pieces[] {
  const [sku, count] = toPieces(one.line.sku, one.line, one.got)
  if (isPickup(one)) return [[sku, count - toPieces(sku, one.line, one.broken)[1]]]
  const returnables = simulator.data.skuSizeConversions.filter(({ sku: full }) => full === sku)
  return [[sku, -count], ...returnables.map(({ skuChild }): Pieces => [skuChild, count])]
}

/** What a page says. */
const read = (
  rows: readonly ({ readonly id: number } & SizeAliasConfigs)[],
  kind: 'stockSize' | 'damagedSize',
) =>
  sumUp(
    rows.flatMap(row => {
      const sizes = SLOTS.map(slot => Number(row[`${kind}${slot}` as keyof typeof row] ?? 0))
      return simulator.data.skus.filter(({ id }) => id === row.id).map(sku => toPieces(sku, row, sizes))
    }),
  )

// What the office plans

const SOLD = ['still water', 'Cola 2.25', 'Lager 1 L', 'Ice']
const COLLECTED = ['Empty keg', 'Empty beer', 'Empty cola']

function planOrder(dice: Dice, orderClass: OrderClass | undefined): Order {
  const [kind, names] = orderClass?.pickup
    ? (['plannedPickupSize', COLLECTED] as const)
    : (['plannedSize', SOLD] as const)
  const lineItems = names.slice(dice(names.length)).map(name => planLine(dice, name, kind))
  return makeOrder(simulator.data, { orderClass, lineItems })
}

/** Gives what is loaded. */
function planDay(dice: Dice): readonly Pieces[] {
  const { SizeAlias, GlobalConfiguration, DeliverySkuAvailability, OrderClass } = simulator.data.lookups
  const [cases, units] = SizeAlias
  const countPiecesFirst = () => {
    Object.assign(cases ?? {}, { preferredSize: 2 })
    Object.assign(units ?? {}, { preferredSize: 1 })
    Object.assign(GlobalConfiguration?.[0] ?? {}, { size1AliasConfig: units, size2AliasConfig: cases })
  }
  ;[countPiecesFirst, countPalletsFirst, sellByWeight][dice(4)]?.()
  // Goods are sold in one unit, or in all.
  Object.assign(DeliverySkuAvailability?.[0] ?? {}, { allowRouteChildSku: dice(2) > 0 })
  const [sale, packaging] = OrderClass
  const stops: readonly Stop[] = sendOut('Duende', 'La Puerta', 'Palermo')
  for (const stop of stops) {
    stop.orders = [planOrder(dice, sale), planOrder(dice, sale), planOrder(dice, packaging)]
    sumUpStop(stop)
  }
  const toSell = route().additionalMaterials.filter(({ sku }) => sku === skuNamed('still water'))
  for (const material of toSell) Object.assign(material, { quantity: 20, sizeAlias: cases })
  Object.assign(route(), { additionalMaterials: toSell, notLoadedSkus: [] })
  return [...stops.flatMap(linesOf).flatMap(loadFor), [skuNamed('still water'), 20 * 12]]
}

// What happens at the customer's

interface Visit {
  readonly stop: Stop
  goods: readonly Counted[]
}

async function openStop() {
  const findStop = () => app.read(getPendingStops).filter(({ actualArrival }) => actualArrival)
  await until(() => findStop().length > 0)
  app.send(findStop().map(selectStop))
  app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
}

const events: Readonly<Record<string, (visit: Visit) => unknown>> = {
  'another phone goes on': async () => {
    deliver()
    await until(isSettled)
    await changePhone()
    await logInToRoute()
    await openStop()
  },
  'the app dies': async () => {
    await app.services.saved()
    await startApp()
    await openStop()
  },
  'water is sold': async visit => {
    const { orders } = visit.stop
    const { length } = orders
    await openNewOrder()
    typeWater(1, 1)
    app.send(confirmOrder)
    await until(() => orders.length > length && isSettled())
    visit.goods = [...visit.goods, ...linesOf({ orders: orders.slice(length) })]
  },
}

const countingEvents: Readonly<Record<string, (one: Counted, dice: Dice) => unknown>> = {
  'the goods are handed over': deliver,
  'it is another quantity': (one, dice) => {
    const got = planOf(one).map(size => size && countAnew(dice, size))
    // That would be a refusal.
    if (got.every(size => size === 0)) return
    const broken = isPickup(one) ? got.map(size => dice(size + 1)) : NOTHING
    Object.assign(one, { got, broken })
    const [quantity1, quantity2, quantity3] = got
    const [damaged1, damaged2, damaged3] = broken
    const damaged = isPickup(one) && { damaged1, damaged2, damaged3 }
    edit(one.line, { quantity1, quantity2, quantity3, ...damaged })
  },
  'it is as planned after all': one => {
    Object.assign(one, { got: planOf(one), broken: NOTHING })
    app.send(checkRow(rowOf(one.line)))
  },
  'it is refused': one => {
    Object.assign(one, { got: NOTHING, broken: NOTHING })
    app.send(deliveryDetailActions.removeItem(rowOf(one.line), reasonId('ReasonCode', 'TOO_MUCH')))
  },
}

const endings: Readonly<Record<string, (visit: Visit) => unknown>> = {
  'the driver leaves': leave,
  'nobody wants it': visit => {
    visit.goods = []
    takeAllBack()
  },
  'it is brought later': visit => {
    visit.goods = []
    app.send(
      askForEndingReason('RedeliveryReasonSelectionPage'),
      redeliveryReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'LATER')),
      redeliveryReasonsActions.finishItemSelecting(),
    )
  },
  'the customer is served again': async visit => {
    visit.goods = []
    leave()
    await until(() => visit.stop.actualDeparture && isSettled())
    const { length } = route().stops
    app.send(selectStop(visit.stop), announceCloneStop([visit.stop.key]))
    await until(() => route().stops.length > length)
  },
}

it.each(chooseSeeds(6, process.env.VISITS))('the truck has what is left: day %s', async seed => {
  const dice = createDice(seed)
  const choose = <Item>(items: readonly Item[]) => items[dice(items.length)] as Item
  const isCounted = seed % 3 > 0
  simulator.control.configure({ detailLevel: isCounted ? 'LINEITEM' : 'STOP' })
  const load = planDay(dice)
  const visits: Visit[] = []
  const happened: string[] = []
  function expectTruck() {
    const goods = visits.flatMap(visit => visit.goods)
    const stock = sumUp([...load, ...goods.flatMap(changeBy)])
    const billings = app.read(getAllBillingsPlannedForRoute).map(({ skuId: id, stock }) => ({ ...stock, id }))
    const said = {
      stock: read(app.read(intactItemsTabSelectors.getFilteredItems), 'stockSize'),
      reconciliation: read(billings, 'stockSize'),
      broken: read(app.read(getDamagedItemsForStock), 'damagedSize'),
    }
    const broken = sumUp(goods.map(({ line, broken }) => toPieces(line.sku, line, broken)))
    expect(said, happened.join(', ')).toEqual({ stock, reconciliation: stock, broken })
  }

  await logInToRoute()
  expectTruck()
  for (let count = 0; count < 4; count++) {
    const [next] = app.read(getPendingStops)
    const stop = route().stops.find(({ key }) => key === next?.key)
    if (!stop) break
    const visit: Visit = { stop, goods: linesOf(stop) }
    visits.push(visit)
    const isReady = () => isSettled() && (hasRows() || !isCounted)
    arrive()
    await until(isReady)
    for (let step = 0; step < 4; step++) {
      const name = choose(Object.keys(isCounted ? { ...events, ...countingEvents } : events))
      const one = choose(visit.goods.filter(({ order }) => !order.newOrder))
      happened.push(`${name} (${one.line.sku.description})`)
      await (events[name]?.(visit) ?? countingEvents[name]?.(one, dice))
      await until(isReady)
      followApp()
    }
    const [name, end] = choose(Object.entries(endings))
    happened.push(name)
    await end(visit)
    await until(() => stop.actualDeparture && isSettled())
    expectTruck()
  }
  await changePhone()
  await logInToRoute()
  await until(isSettled)
  expectTruck()
})
