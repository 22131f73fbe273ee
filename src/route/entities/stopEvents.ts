import type { ActionType } from '../../store/action'
import { type Case, replaceOn } from '../../store/reducer'
import { idsOf } from '../../util/collections'
import {
  ARRIVE_ALL_STOPS,
  ARRIVE_DESTINATION,
  ARRIVE_STOP,
  CANCEL_BULK_ARRIVE,
  CANCEL_STOP,
  COMPLETE_ROUTE,
  DEPART_ORIGIN,
  DEPART_STOP,
  FINISH_BULK_ARRIVE,
  INFORM_NEXT_STOP,
  PREPARE_BULK_ARRIVE,
  REDELIVER_STOP,
  SEND_REASON_TO_NOT_SIGN_STOP,
  SEND_STOPS_TO_REORDER,
  START_ROUTE,
  START_SERVICE,
  UNDELIVER_STOP,
  UPDATE_BULK_ARRIVAL_ITEMS_SIZE,
} from '../actions'
import type { Id, Route, Stop } from '../records'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, STARTED } from '../routeStatus'
import { isStopPending } from '../rules/stopStatus'
import { getCurrentRoute } from './currentRoute'
import { patchAll } from './merge'
import { getNewId } from './nextId'
import { isOfEarlierVisit, NOTHING_DONE, NOTHING_SAID } from './nothingDone'
import { goByPlan, patchAtStops, zeroStopQuantities } from './quantitiesAtStops'
import { type RouteEntitiesState, withTables } from './state'
import { findStopByKey } from './stopByKey'

type NamedStop = string | { readonly key: string }

const findStop = ({ entities }: RouteEntitiesState, named: NamedStop): Stop | undefined =>
  findStopByKey(entities, typeof named === 'string' ? named : named.key)

const patchStops = (
  state: RouteEntitiesState,
  ids: readonly Id[],
  change: (stop: Stop) => Partial<Stop>,
): RouteEntitiesState => ({
  ...state,
  entities: { ...state.entities, stops: patchAll(state.entities.stops, ids, change) },
})

/** Also counts the stops that were finished before the route came to this phone. */
const getLastDoneNumber = ({ doneStopsCount, entities }: RouteEntitiesState) =>
  Object.values(entities.stops).reduce(
    (last, { actualSequenceNum = 0 }) => Math.max(last, actualSequenceNum),
    doneStopsCount,
  )

/** Numbers stops in the order in which they're done, or takes their numbers back. */
function numberDoneStops(
  state: RouteEntitiesState,
  stops: readonly (Stop | undefined)[],
  isDone: boolean,
): RouteEntitiesState {
  const last = getLastDoneNumber(state)
  const numbers = new Map(stops.map((stop, index) => [stop?.id, isDone ? last + index + 1 : undefined]))
  const numbered = patchStops(
    state,
    stops.flatMap(stop => stop?.id ?? []),
    ({ id }) => ({ actualSequenceNum: numbers.get(id) }),
  )
  return { ...numbered, doneStopsCount: Math.max(0, last + (isDone ? stops.length : -stops.length)) }
}

interface Effect<Args> {
  readonly stops: (args: Args) => readonly NamedStop[]
  readonly fields?: (args: Args) => Partial<Stop>
  /** The stops get numbers as done ones; or lose them. */
  readonly isDone?: boolean
  readonly isNothingDelivered?: boolean
  /** Stops that are over stay as they are. */
  readonly isForOpenStops?: boolean
  /** Of each stop a copy is left, under these keys, for a second visit. */
  readonly copies?: (args: Args) => readonly string[]
}

/** What the driver does at stops shows in the tables at once, long before the server knows it. */
const onStopEvent = <Args>(
  type: ActionType<{ readonly args: Args }>,
  { stops: namedIn, fields, isDone, isNothingDelivered, isForOpenStops, copies }: Effect<Args>,
): Case<RouteEntitiesState> =>
  replaceOn(type, (before, { args }) => {
    const named = namedIn(args).map(stop => findStop(before, stop))
    const stops = isForOpenStops ? named.filter(isStopPending) : named
    const ids = stops.flatMap(stop => stop?.id ?? [])
    let state = isDone === undefined ? before : numberDoneStops(before, stops, isDone)
    if (isNothingDelivered) state = zeroStopQuantities(state, ids)
    copies?.(args).forEach((key, index) => {
      state = addSecondVisit(state, stops[index]?.id, key)
    })
    return fields ? patchStops(state, ids, () => fields(args)) : state
  })

function addSecondVisit(state: RouteEntitiesState, stopId: Id | undefined, key: string): RouteEntitiesState {
  const { routes, stops } = state.entities
  const first = stops[stopId ?? '']
  const route = getCurrentRoute(state.entities)
  if (!first) return state
  const {
    actualArrival: _arrival,
    actualService: _service,
    actualSequenceNum: _number,
    bulkArriveGroup: _group,
    signatureReasonCode: _reason,
    ...copied
  } = first
  const second = {
    ...copied,
    id: getNewId(state, 'stops'),
    serverId: 0,
    key,
    plannedSequenceNum: Object.keys(stops).length + 1,
  }
  // Nor is there a reason any more why the customer got less.
  const entities = patchAtStops(state.entities, [first.id], () => NOTHING_DONE)
  return {
    ...state,
    entities: {
      ...entities,
      stops: { ...stops, [second.id]: second },
      routes: patchAll(routes, route ? [route.id] : [], ({ stops: ids = [] }) => ({
        stops: [...ids, second.id],
      })),
    },
  }
}

/** A stop of a group has begun already when the office hears of it: it's told when the driver leaves. */
function beginVisits(
  state: RouteEntitiesState,
  { args }: { readonly args: { readonly stopKeys: readonly string[] } },
): RouteEntitiesState {
  const begun = args.stopKeys.map(key => findStop(state, key)).filter(stop => !stop?.actualArrival)
  const tables = patchAtStops(
    state.entities,
    begun.flatMap(stop => stop?.id ?? []),
    item => (isOfEarlierVisit(item) ? NOTHING_SAID : {}),
    () => ({}),
  )
  return withTables(state, tables)
}

const stopKeys = (args: { readonly stopKeys: readonly string[] }) => args.stopKeys
const bulkStops = (args: { readonly stops: readonly NamedStop[] }) => args.stops

/** The chosen stop goes before all that are planned, and before those that were chosen earlier. */
function putFirst(state: RouteEntitiesState, stopKey: string): RouteEntitiesState {
  const { plannedSequenceNum: place = 0 } = findStop(state, state.nextPlannedStopKey ?? '') ?? {}
  const chosen = findStop(state, stopKey)
  return {
    ...patchStops(state, chosen ? [chosen.id] : [], () => ({
      plannedSequenceNum: place > 0 ? -1 : place - 1,
    })),
    nextPlannedStopKey: stopKey,
  }
}

const onRouteEvent = <Args>(
  type: ActionType<{ readonly args: Args; readonly data: unknown }>,
  fields: (args: Args) => Partial<Route> | undefined,
): Case<RouteEntitiesState> =>
  replaceOn(type, (state, { args }) => {
    const route = getCurrentRoute(state.entities)
    const change = fields(args)
    // What the office had recorded before holds.
    if (!route || !change || route.status === change.status) return state
    const routes = patchAll(state.entities.routes, [route.id], () => change)
    return { ...state, entities: { ...state.entities, routes } }
  })

const NOT_DELIVERED = { isDone: true, isNothingDelivered: true } as const

export const eventCases: readonly Case<RouteEntitiesState>[] = [
  replaceOn([ARRIVE_STOP.QUEUED, ARRIVE_ALL_STOPS], beginVisits),
  onStopEvent(ARRIVE_STOP.QUEUED, { stops: stopKeys, fields: ({ actualArrival }) => ({ actualArrival }) }),
  onStopEvent(ARRIVE_ALL_STOPS, { stops: stopKeys, fields: ({ actualArrival }) => ({ actualArrival }) }),
  onStopEvent(START_SERVICE.QUEUED, { stops: stopKeys, fields: ({ actualService }) => ({ actualService }) }),
  onStopEvent(DEPART_STOP.QUEUED, {
    stops: stopKeys,
    fields: ({ actualDeparture }) => ({ actualDeparture }),
    isDone: true,
  }),
  onStopEvent(CANCEL_STOP.QUEUED, {
    stops: ({ stopsKeys }) => stopsKeys,
    fields: ({ actualCancelTime, cancelId }) => ({
      actualDeparture: actualCancelTime,
      canceled: true,
      cancelCode: { id: cancelId },
    }),
    ...NOT_DELIVERED,
  }),
  onStopEvent(UNDELIVER_STOP.QUEUED, {
    stops: stopKeys,
    fields: ({ actualDeparture, undeliverableCodeId: id }) => ({
      actualDeparture,
      undeliverableCode: { id },
    }),
    ...NOT_DELIVERED,
  }),
  onStopEvent(REDELIVER_STOP.QUEUED, {
    stops: stopKeys,
    fields: ({ actualDeparture, undeliverableCodeId: id }) => ({ actualDeparture, redeliveryStop: { id } }),
    copies: ({ newKeys }) => newKeys,
    ...NOT_DELIVERED,
  }),
  onStopEvent(PREPARE_BULK_ARRIVE.QUEUED, { stops: bulkStops, isDone: true }),
  onStopEvent(CANCEL_BULK_ARRIVE.QUEUED, { stops: bulkStops, isDone: false, isForOpenStops: true }),
  onStopEvent(FINISH_BULK_ARRIVE.QUEUED, {
    stops: bulkStops,
    isForOpenStops: true,
    fields: ({ actualStartTime, actualFinishTime }) => ({
      actualArrival: actualStartTime,
      actualDeparture: actualFinishTime,
    }),
  }),
  onStopEvent(SEND_REASON_TO_NOT_SIGN_STOP.QUEUED, {
    stops: stopKeys,
    fields: ({ signatureReasonCodeId: id }) => ({ signatureReasonCode: { id } }),
  }),
  replaceOn(UPDATE_BULK_ARRIVAL_ITEMS_SIZE, goByPlan),

  replaceOn(INFORM_NEXT_STOP.QUEUED, (state, { args }) => putFirst(state, args.stopKey)),
  replaceOn(SEND_STOPS_TO_REORDER.QUEUED, (state, { args }) => {
    const places = new Map(Object.values(args.stops).map(stop => [stop.key, stop.plannedSequenceNum]))
    const moved = Object.values(state.entities.stops).filter(({ key }) => places.has(key))
    return patchStops(state, idsOf(moved), ({ key }) => ({ plannedSequenceNum: places.get(key) }))
  }),

  onRouteEvent(START_ROUTE.SUCCEEDED, ({ actualStart }) => ({ status: STARTED, actualStart })),
  onRouteEvent(DEPART_ORIGIN.SUCCEEDED, ({ actualDeparture }) =>
    actualDeparture ? { status: DEPARTED_ORIGIN, actualDeparture } : undefined,
  ),
  onRouteEvent(ARRIVE_DESTINATION.SUCCEEDED, ({ actualArrival }) =>
    actualArrival ? { status: ARRIVED_ORIGIN, actualArrival } : undefined,
  ),
  onRouteEvent(COMPLETE_ROUTE.SUCCEEDED, ({ actualComplete }) => ({ status: COMPLETED, actualComplete })),
]
