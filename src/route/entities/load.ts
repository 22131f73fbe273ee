import type { PayloadOf } from '../../store/action'
import { type Case, replaceOn } from '../../store/reducer'
import { idsOf } from '../../util/collections'
import { FETCH_ROUTE_DETAILS } from '../actions'
import type { Id, LineItem, Order, OrderInvoice, RouteTables, Sizes, Stop, Table } from '../records'
import { COMPLETED } from '../routeStatus'
import { getCurrentRoute } from './currentRoute'
import {
  dropAll,
  type MergeRules,
  mapTable,
  mergeRecords,
  mergeTable,
  mergeTables,
  patchAll,
  putAll,
  replaceTable,
} from './merge'
import { NO_DONE_SIZES, UNSAID_DONE } from './nothingDone'
import { NOTHING_PLANNED, patchAtStops, withoutVisits } from './quantitiesAtStops'
import { initialState, type LoadAge, type RouteEntitiesState } from './state'
import { isDiscarded, leaveUnsent, leaveVisits, withCounts } from './whoKnows'

type Answer = Partial<RouteTables>
type LoadAnswer = PayloadOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED>
type LoadArgs = LoadAnswer['args']

/** The office knows all that the driver did: what its answer lacks is gone. */
const NOTHING_UNSENT: MergeRules = { unitesIds: false, ignoresEmptyLists: false }
const WRITES_WAIT: MergeRules = { unitesIds: true, ignoresEmptyLists: true }
/** Most lists of a route come with the first load alone. */
const NOT_ALL_ASKED: MergeRules = { unitesIds: false, ignoresEmptyLists: true }

/** Those of a page that died are never answered. */
const ONLINE = 'online'
const keyOf = ({ queueId, loadId = '' }: LoadArgs) => queueId ?? `${ONLINE}${loadId}`

/** What waits in the queue is one too, though it may ask for all, like a first load. */
const isReload = ({ hasLoadedRouteBefore, queueId }: LoadArgs) => Boolean(hasLoadedRouteBefore || queueId)

/** Another driver may have logged in meanwhile. */
const isReloadOfOther = ({ entities }: RouteEntitiesState, args: LoadArgs): boolean =>
  isReload(args) && getCurrentRoute(entities)?.id !== args.routeId

/** What is asked for beside a route may come when the driver has chosen another one. */
export const isOfRequestedRoute = (
  { requestedRouteId }: RouteEntitiesState,
  { routeId }: { readonly routeId: Id },
): boolean => requestedRouteId === undefined || requestedRouteId === routeId

/**
 * What becomes of an answer that brings a route:
 * - `ignored`: it's about another route than the one on the phone, or nobody waits for it any more;
 * - `gone`: the office has taken the route away;
 * - `first`: the route takes the place of what was there;
 * - `reload`: the server knew all that the driver did, so its word counts;
 * - `news`: it didn't, so the driver's work stays, and what the office changed is added.
 */
export type LoadOutcome = 'ignored' | 'gone' | 'first' | 'reload' | 'news'

export function judgeLoad(state: RouteEntitiesState, args: LoadArgs, answered: Answer): LoadOutcome {
  const age = state.pendingLoads[keyOf(args)] ?? 'newest'
  if (age === 'superseded' || isReloadOfOther(state, args)) return 'ignored'
  if (!Object.values(answered.routes ?? {}).some(({ id }) => id !== undefined)) return 'gone'
  if (getCurrentRoute(state.entities)?.id !== args.routeId) return 'first'
  return args.ignoreClientSide && age === 'newest' ? 'reload' : 'news'
}

const age = (state: RouteEntitiesState, change: (age: LoadAge) => LoadAge): RouteEntitiesState => ({
  ...state,
  pendingLoads: mapTable(state.pendingLoads, change),
})

/** The driver changed the route: answers that are still to come don't know it. */
export const overtakeLoads = (state: RouteEntitiesState): RouteEntitiesState =>
  Object.values(state.pendingLoads).includes('newest')
    ? age(state, load => (load === 'newest' ? 'overtaken' : load))
    : state

/**
 * Another route was asked for, or the route was taken from the phone. Reloads in the queue may still be of use: they
 * come after the writes that wait there.
 */
export const supersedeLoads = ({ pendingLoads }: RouteEntitiesState): Table<LoadAge> =>
  Object.fromEntries(
    Object.keys(pendingLoads).map(key => [key, key.startsWith(ONLINE) ? 'superseded' : 'overtaken']),
  )

/** Where answers change places, the later one was asked for earlier: it's older than what is there. */
export function supersedeOlder(state: RouteEntitiesState, args: LoadArgs): RouteEntitiesState {
  const keys = Object.keys(state.pendingLoads)
  const older = keys.slice(0, Math.max(0, keys.indexOf(keyOf(args)))).filter(key => key.startsWith(ONLINE))
  const ages = Object.fromEntries(older.map(key => [key, 'superseded' as const]))
  return older.length > 0 ? { ...state, pendingLoads: { ...state.pendingLoads, ...ages } } : state
}

/** What is asked for online dies with the page. */
export const withoutOnlineLoads = ({ pendingLoads }: RouteEntitiesState): Table<LoadAge> =>
  Object.fromEntries(Object.entries(pendingLoads).filter(([key]) => !key.startsWith(ONLINE)))

const findInvoice = (invoices: readonly OrderInvoice[], { id, orderInvoiceId = id }: OrderInvoice) =>
  orderInvoiceId && invoices.find(other => (other.orderInvoiceId ?? other.id) === orderInvoiceId)

function mergeInvoices(
  stored: readonly OrderInvoice[],
  answered: readonly OrderInvoice[],
  { unitesIds }: MergeRules,
): readonly OrderInvoice[] {
  return [
    ...(unitesIds ? stored.filter(invoice => !findInvoice(answered, invoice)) : []),
    ...answered.map(invoice => mergeRecords(findInvoice(stored, invoice) || invoice, invoice)),
  ]
}

/** The phone's own notes on printed invoices stay with them. */
function withInvoices(answered: Answer, { orders }: RouteTables, rules: MergeRules): Answer {
  const changes: Record<string, Order> = {}
  for (const order of Object.values(answered.orders ?? {})) {
    const invoices = orders[order.id]?.orderInvoices
    if (!order.orderInvoices || !invoices) continue
    changes[order.id] = { ...order, orderInvoices: mergeInvoices(invoices, order.orderInvoices, rules) }
  }
  return { ...answered, orders: putAll(answered.orders ?? {}, changes) }
}

const PLANNED_SIZES = Object.keys(NOTHING_PLANNED) as (keyof typeof NOTHING_PLANNED)[]

/** Quantities are asked for each time: one that isn't there any more was emptied, as 4 cases are that became 12 bottles. */
function withEmptied(answered: Answer, stored: RouteTables): Answer {
  const { orders = {}, lineItems = {} } = answered
  const emptiedIn = (known: Table<Sizes>) => (item: Order | LineItem) =>
    pick(
      NOTHING_PLANNED,
      PLANNED_SIZES.filter(size => known[item.id]?.[size] && item[size] === undefined),
    )
  return {
    ...answered,
    orders: patchAll(orders, Object.keys(orders), emptiedIn(stored.orders)),
    lineItems: patchAll(lineItems, Object.keys(lineItems), emptiedIn(stored.lineItems)),
  }
}

const pick = <Item extends object>(item: Item | undefined, fields: readonly (keyof Item)[]): Partial<Item> =>
  Object.fromEntries(
    fields.filter(field => item?.[field] !== undefined).map(field => [field, item?.[field]]),
  ) as Partial<Item>

/** The answer may leave out what is done at a stop. What is planned comes with its orders, and goes with them. */
const DONE_AT_STOP: readonly (keyof Stop)[] = ['byPlan', ...(Object.keys(NO_DONE_SIZES) as (keyof Sizes)[])]

/** The order of the stops isn't always asked for. */
const reloadStop = (answered: Stop, stored?: Stop): Stop =>
  mergeRecords(
    pick(stored, ['plannedSequenceNum', ...(isDiscarded(answered, stored) ? [] : DONE_AT_STOP)]) as Stop,
    answered,
  )

/** The quantities that were counted go with the work that was discarded. */
function withoutDiscarded(tables: RouteTables, answered: Answer): RouteTables {
  const discarded = Object.values(answered.stops ?? {}).filter(stop =>
    isDiscarded(stop, tables.stops[stop.id]),
  )
  return patchAtStops(
    tables,
    idsOf(discarded),
    () => UNSAID_DONE,
    () => ({}),
  )
}

/** A first load brings these lists whole. */
const ROUTE_LISTS = [
  'locationPendingPayments',
  'driverPendingBalances',
  'consignedSkus',
  'manifests',
  'additionalMaterials',
  'holderMaterials',
  'notLoadedSkus',
  'helperAssignments',
] as const

/** What the office has taken off the route's lists is gone. */
function withoutRemoved(tables: RouteTables, answered: Answer): RouteTables {
  const lists = ROUTE_LISTS.map(name => {
    const removed = Object.keys(tables[name]).filter(id => !answered[name]?.[id])
    return [name, dropAll<object>(tables[name], removed)]
  })
  return { ...tables, ...Object.fromEntries(lists) }
}

function reload(stored: RouteTables, answered: Answer, { hasLoadedRouteBefore }: LoadArgs): RouteTables {
  const tables = hasLoadedRouteBefore ? stored : withoutRemoved(stored, answered)
  const isOver = Object.values(answered.routes ?? {}).some(({ status }) => status === COMPLETED)
  const said = hasLoadedRouteBefore ? leaveVisits(answered) : withCounts(answered)
  const whole = withEmptied(said, tables)
  const { routes = {}, stops, ...others } = withInvoices(whole, tables, NOTHING_UNSENT)
  const known = mergeTables(withoutDiscarded(tables, answered), { routes }, NOT_ALL_ASKED)
  const merged = mergeTables(known, others, NOTHING_UNSENT)
  const visits = mapTable(stops, stop => {
    const stored = tables.stops[stop.id]
    // Once the route is over the office doesn't hear any more that the driver has left a stop.
    return isOver && stored?.actualDeparture ? stored : reloadStop(stop, stored)
  })
  const replaced = replaceTable(tables.stops, visits)
  return replaced === merged.stops ? merged : { ...merged, stops: replaced }
}

/** The units are fetched at login. */
const loadFirst = ({ sizeAliases }: RouteTables, answered: Answer): RouteTables => ({
  ...initialState.entities,
  ...withCounts(answered),
  sizeAliases: mergeTable(sizeAliases, answered.sizeAliases),
})

/** Takes the office's news from an answer that doesn't know all that the driver did. */
function mergeNews({ entities: stored, unsentSequences }: RouteEntitiesState, answered: Answer): RouteTables {
  const news = leaveUnsent(withEmptied(answered, stored), stored, unsentSequences > 0)
  return mergeTables(stored, withInvoices(news, stored, WRITES_WAIT), WRITES_WAIT)
}

const getNextStopKey = ({ stops }: RouteTables): string | undefined => {
  const pending = Object.values(stops).filter(({ actualSequenceNum }) => !actualSequenceNum)
  const placeOf = ({ plannedSequenceNum = Number.POSITIVE_INFINITY }: Stop) => plannedSequenceNum
  return pending.length > 0
    ? pending.reduce((next, stop) => (placeOf(stop) < placeOf(next) ? stop : next)).key
    : undefined
}

/** Adds what the office changed. */
export const addNews = (state: RouteEntitiesState, answered: Answer): RouteEntitiesState => ({
  ...state,
  entities: mergeNews(state, leaveVisits(answered)),
})

/** Brings the answer into the tables, which are those of the same route, or empty. */
export function mergeLoad(
  stored: RouteEntitiesState,
  outcome: 'first' | 'reload' | 'news',
  args: LoadArgs,
  answered: Answer,
  lastSyncDate: string,
): RouteEntitiesState {
  const gone = Object.values(stored.entities.stops).filter(({ id }) => !answered.stops?.[id])
  const state = outcome === 'reload' ? withoutVisits(stored, gone) : stored
  const merge = {
    first: () => loadFirst(state.entities, answered),
    reload: () => reload(state.entities, answered, args),
    news: () => mergeNews(state, args.hasLoadedRouteBefore ? leaveVisits(answered) : answered),
  }
  const entities = merge[outcome]()
  const loaded = {
    ...state,
    entities,
    lastSyncDate,
    unsentSequences: outcome === 'news' ? state.unsentSequences : 0,
  }
  if (!args.cameFromNotification) return loaded
  const nextPlannedStopKey = getNextStopKey(entities)
  const isNextStopNew = nextPlannedStopKey !== getNextStopKey(state.entities)
  return {
    ...loaded,
    nextPlannedStopKey,
    shouldShowForroPopup: Boolean(args.shouldShowForroPopup) || isNextStopNew,
  }
}

export const forgetLoad = (state: RouteEntitiesState, args: LoadArgs): RouteEntitiesState => {
  const { [keyOf(args)]: _, ...pendingLoads } = state.pendingLoads
  return { ...state, pendingLoads, isFetchingRouteDetails: false }
}

/** A route is asked for. What becomes of the answer is decided for the whole branch, in `route/reducer`. */
export const loadCases: readonly Case<RouteEntitiesState>[] = [
  replaceOn(FETCH_ROUTE_DETAILS.QUEUED, (state, { args }) => ({
    ...state,
    pendingLoads: { ...state.pendingLoads, [keyOf(args)]: 'newest' },
  })),
  replaceOn(FETCH_ROUTE_DETAILS.REQUESTED, (state, { args }) => ({
    ...state,
    isFetchingRouteDetails: true,
    // A reload of the route before may still have waited in the queue.
    requestedRouteId: isReloadOfOther(state, args) ? state.requestedRouteId : args.routeId,
    shouldShowForroPopup: false,
    pendingLoads: {
      ...(isReload(args) ? state.pendingLoads : supersedeLoads(state)),
      // It's sent again after a silent login, and by the queue: that makes it no newer.
      [keyOf(args)]: state.pendingLoads[keyOf(args)] ?? 'newest',
    },
  })),
  replaceOn(FETCH_ROUTE_DETAILS.DEQUEUED, (state, { args }) => forgetLoad(state, args)),
  // The queue sends it again.
  replaceOn(FETCH_ROUTE_DETAILS.FAILED, (state, { args }) =>
    args.queueId ? { ...state, isFetchingRouteDetails: false } : forgetLoad(state, args),
  ),
]
