import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { stateWith } from '../src/app/testState'
import { generateInvoiceBill } from '../src/documents/invoices/selectors'
import { toParts } from '../src/persistence/record'
import {
  ARRIVE_STOP,
  arriveAllStops,
  FETCH_BILLING_APPLIED_RULE,
  selectBulkStop,
  selectStop,
  updateEntities,
} from '../src/route/actions'
import { type RouteState, toStored } from '../src/route/reducer'
import { SIZE_FIELDS, SIZE_KEY_PREFIXES, SLOTS } from '../src/route/rules/sizes'
import {
  getActiveLineItems,
  getActiveOrders,
  getDoneStops,
  getPendingStops,
  getStockFromActiveLineItems,
} from '../src/route/selectors'
import { getStockFromStopsDeliveredOrInProgress } from '../src/route/selectors/goods/stockOnTruck'
import { act, load, reduceAll } from '../src/route/testRecords'
import type { RouteRecord } from '../src/server/records'
import { shouldDisableDepartAllStopsButton } from '../src/stopService/beforeLeaving/bulkDeparture'
import type { RootState } from '../src/store/state'
import { add } from '../src/util/decimal'
import { billingRules, makeBigRoute } from './bigRoute'

// How fast the tables of the route are, and how their cost grows. Machines differ, so only ratios count.

setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')

/** In ms. The fastest run counts: the others show what else the machine had to do. */
function measure<Prepared>(
  times: number,
  prepare: () => Prepared,
  run: (prepared: Prepared) => void,
): number {
  let fastest = Number.POSITIVE_INFINITY
  for (let count = 0; count < times; count++) {
    const prepared = prepare()
    const start = performance.now()
    run(prepared)
    fastest = Math.min(fastest, performance.now() - start)
  }
  return fastest
}

const withoutRoute = reduceAll(
  undefined,
  act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: billingRules }),
)
const loadAnew = (route: RouteRecord): RouteState => reduceAll(withoutRoute, load(route))

/** The rows of the stop list, and what everything costs. */
function look(route: RouteState) {
  const state = stateWith({ route })
  for (const select of [getPendingStops, getDoneStops, getActiveOrders, getActiveLineItems]) select(state)
}

const RUNS = 3
function measureLoad(route: RouteRecord) {
  const answer = JSON.stringify(route)
  /** No run has to clear away what the one before it left. */
  const prepare = <Prepared>(make: () => Prepared) => {
    const prepared = make()
    collectGarbage()
    return prepared
  }
  const parse = (): RouteRecord => JSON.parse(answer)
  return {
    parsing: measure(RUNS, () => prepare(() => answer), JSON.parse),
    loading: measure(RUNS, () => prepare(parse), loadAnew),
    joining: measure(RUNS, () => prepare(() => loadAnew(parse())), look),
  }
}

const ARRIVALS = 150
/** From the action to fresh rows. */
function measureArrival(record: RouteRecord): number {
  let route = loadAnew(record)
  look(route)
  const keys = (record.stops ?? []).map(({ key }) => key)
  const arriveAtNext = () =>
    act(ARRIVE_STOP.QUEUED, {
      args: { routeId: record.id, stopKeys: keys.splice(0, 1), actualArrival: new Date().toISOString() },
    })
  return measure(ARRIVALS, arriveAtNext, arrival => {
    route = reduceAll(route, arrival)
    look(route)
  })
}

const WRITES = 50
/** What of the route has to be stored: all of it, and after an arrival. */
function measureStoring(record: RouteRecord) {
  const whole = measure(
    RUNS,
    () => loadAnew(record),
    route => toParts('route', toStored(route)),
  )
  let route = loadAnew(record)
  let parts = toParts('route', toStored(route))
  const keys = (record.stops ?? []).map(({ key }) => key)
  const arrive = () => {
    route = reduceAll(route, arriveAllStops(new Date().toISOString(), keys.splice(0, 1)))
  }
  const arrival = measure(WRITES, arrive, () => {
    parts = toParts('route', toStored(route), parts)
  })
  return { whole, arrival }
}

const DOCUMENTS = 50
/** What follows from a quantity that the driver has corrected. */
function measureDocuments(record: RouteRecord): number {
  const [stop] = record.stops ?? []
  let route = reduceAll(loadAnew(record), selectStop(stop))
  const lineItemId = stop?.orders?.[0]?.lineItems?.[0]?.id ?? 0
  let actualSize1 = 0
  const correct = () => {
    route = reduceAll(route, updateEntities({ lineItems: { [lineItemId]: { actualSize1: ++actualSize1 } } }))
    return stateWith({ route })
  }
  return measure(DOCUMENTS, correct, generateInvoiceBill)
}

/** To add up what the lines say, by product: less can't be done to know the stock. */
function addUp(state: RootState) {
  const totals = new Map<unknown, Record<string, number>>()
  for (const item of getActiveLineItems(state)) {
    const sums = totals.get(item.sku?.id) ?? {}
    totals.set(item.sku?.id, sums)
    for (const kind of [...SIZE_KEY_PREFIXES, 'damagedSize'] as const)
      for (const slot of SLOTS) {
        const field = SIZE_FIELDS[kind][slot]
        sums[field] = add(sums[field], item[field])
      }
  }
}

const DELIVERIES = 50
/** What the truck should hold, for the first time and after each delivery. */
function measureStock(record: RouteRecord) {
  const route = loadAnew(record)
  const prepare = (changed: RouteState) => () => {
    const state = stateWith({ route: changed })
    getActiveLineItems(state)
    return state
  }
  const lineItemIds = (record.stops?.[0]?.orders ?? []).flatMap(({ lineItems = [] }) =>
    lineItems.map(({ id }) => id),
  )
  let quantity = 0
  const deliver = () => {
    quantity++
    const lineItems = Object.fromEntries(lineItemIds.map(id => [id, { actualSize1: quantity }]))
    return prepare(reduceAll(route, updateEntities({ lineItems })))()
  }
  const passing = measure(DELIVERIES, prepare(route), addUp)
  const counting = measure(RUNS, () => prepare(loadAnew(record))(), getStockFromActiveLineItems)
  return { passing, counting, delivery: measure(DELIVERIES, deliver, getStockFromActiveLineItems) }
}

const GROUP = 20
/** What the first look at something costs, against that at all prices, of which it should need few or none. */
function measureFirstLooks(record: RouteRecord) {
  const keys = (record.stops ?? []).slice(0, GROUP).map(({ key }) => key)
  const arrived = [selectBulkStop({ stopKeys: keys }), arriveAllStops(new Date().toISOString(), keys)]
  const first = (select: (state: RootState) => unknown) =>
    measure(
      RUNS,
      () => {
        const state = stateWith({ route: reduceAll(loadAnew(record), ...arrived) })
        getPendingStops(state)
        collectGarbage()
        return state
      },
      select,
    )
  return {
    pricing: first(getActiveLineItems),
    leaving: first(shouldDisableDepartAllStopsButton),
    selling: first(getStockFromStopsDeliveredOrInProgress),
  }
}

const STOPS = 300
const ORDERS_PER_STOP = 5
const makeUsual = () => makeBigRoute(STOPS, ORDERS_PER_STOP)
const makeTenfold = () => makeBigRoute(STOPS * 10, ORDERS_PER_STOP)
const makeTenfoldGoods = () => makeBigRoute(STOPS, ORDERS_PER_STOP * 10)

const measureRoute = (route: RouteRecord) => ({ ...measureLoad(route), arrival: measureArrival(route) })
const TURNS = 3
/** A machine can be slow for a while. So routes of all sizes take turns, and the fastest times count. */
const turns = Array.from({ length: TURNS }, () => ({
  usual: measureRoute(makeUsual()),
  tenfold: measureRoute(makeTenfold()),
  tenfoldGoods: measureRoute(makeTenfoldGoods()),
}))
const fastest = (size: keyof (typeof turns)[number]) =>
  turns
    .map(turn => turn[size])
    .reduce((one, other) => ({
      parsing: Math.min(one.parsing, other.parsing),
      loading: Math.min(one.loading, other.loading),
      joining: Math.min(one.joining, other.joining),
      arrival: Math.min(one.arrival, other.arrival),
    }))
const usual = fastest('usual')
const tenfold = fastest('tenfold')

const stock = measureStock(makeUsual())
const firstLooks = measureFirstLooks(makeUsual())
const storing = measureStoring(makeUsual())

/** Larger records also take longer to reach in memory. How much longer, JSON.parse tells, which does no more work. */
const memory = tenfold.parsing / usual.parsing / 10

interface Ratio {
  readonly what: string
  readonly times: number
  readonly atLeast?: number
  readonly atMost?: number
}
const ratios: readonly Ratio[] = [
  {
    what: 'An arrival is faster than to join the tables anew',
    times: usual.joining / usual.arrival,
    atLeast: 50,
  },
  { what: 'To load the route takes longer than JSON.parse', times: usual.loading / usual.parsing, atMost: 3 },
  {
    what: 'To load and join ten times the route takes longer',
    times: (tenfold.loading + tenfold.joining) / (usual.loading + usual.joining) / memory,
    atMost: 10,
  },
  {
    what: 'An arrival with ten times the orders and line items takes longer',
    times: fastest('tenfoldGoods').arrival / usual.arrival,
    // The goods of its own stop are looked at: 0.1 ms for 300 lines.
    atMost: 2,
  },
  {
    what: 'To count the stock takes longer than one pass over its lines',
    times: stock.counting / stock.passing,
    atMost: 5,
  },
  {
    what: 'After a delivery the stock is counted faster than at first',
    times: stock.counting / stock.delivery,
    atLeast: 3,
  },
  {
    what: `To see what ${GROUP} stops still lack is faster than to price the route`,
    times: firstLooks.pricing / firstLooks.leaving,
    atLeast: 20,
  },
  {
    what: 'To see what can be sold there is faster than to price the route',
    times: firstLooks.pricing / firstLooks.selling,
    atLeast: 3,
  },
  {
    what: 'To find what to store of an arrival is faster than of the route',
    times: storing.whole / storing.arrival,
    atLeast: 20,
  },
  {
    what: 'The documents of a stop on a route with ten times the stops take longer',
    times: measureDocuments(makeTenfold()) / measureDocuments(makeUsual()),
    atMost: 3,
  },
  {
    what: 'An arrival with ten times the stops too takes longer',
    times: tenfold.arrival / usual.arrival,
  },
]

for (const { what, times, atLeast = 0, atMost = Number.POSITIVE_INFINITY } of ratios) {
  const isReached = times >= atLeast && times <= atMost
  const goal = atLeast ? `at least ${atLeast}` : Number.isFinite(atMost) ? `at most ${atMost}` : ''
  console.log(isReached ? ' ' : '✗', what.padEnd(66), `${times.toFixed(1)} times`.padStart(12), ` ${goal}`)
  if (!isReached) process.exitCode = 1
}
