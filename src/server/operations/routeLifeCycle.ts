import { path, post } from '../operation'
import type { Id, Ref, Time } from '../records'

interface OnRoute {
  readonly routeId: Id
}

/** What is left on one transport. */
export interface RouteStockSnapshot {
  readonly snapshotDate: Time
  readonly transport?: Ref
  readonly routeStockSnapshotItems: readonly {
    readonly sku: Ref
    readonly size1?: number
    readonly size2?: number
    readonly size3?: number
    readonly size1AliasConfig?: Ref
    readonly size2AliasConfig?: Ref
    readonly size3AliasConfig?: Ref
  }[]
}

interface Delay extends OnRoute {
  /** Absent: the whole route is late. */
  readonly stopId?: Id
  readonly delayReasonId: Id
  readonly delayMinutes: number
  /** "ROUTE_START", "ROUTE_END" or "STOP". */
  readonly delayType: string
}

interface NextStop extends OnRoute {
  readonly stopKey: string
  readonly confirmedDate: Time
  readonly lastRouteSync?: Time
  readonly suggestionConfirmed: 'ACCEPTED' | 'AUTOMATIC' | 'REFUSED'
  readonly proactiveRouteOptApplied?: boolean
}

interface NewSequence extends OnRoute {
  readonly stops:
    | readonly { readonly key: string; readonly plannedSequenceNum?: number }[]
    | Readonly<Record<string, { readonly key: string; readonly plannedSequenceNum?: number }>>
}

export const routeLifeCycleOperations = {
  startRoute: post(
    ({ routeId }: OnRoute & { readonly actualStart: Time }) => path`/Route/${routeId}/Start`,
    ({ actualStart }) => ({ actualStart }),
  ),
  departOrigin: post(
    ({ routeId }: OnRoute & { readonly actualDeparture: Time }) => path`/Route/${routeId}/DepartOrigin`,
    ({ actualDeparture }) => ({ actualDeparture }),
  ),
  arriveDestination: post(
    ({
      routeId,
    }: OnRoute & {
      readonly actualArrival: Time
      readonly stocks?: readonly RouteStockSnapshot[]
      readonly isMobileDocumentsEnabled?: boolean
    }) => path`/Route/${routeId}/ArriveDestination`,
    ({ actualArrival, stocks, isMobileDocumentsEnabled }) => ({
      actualArrival,
      ...(isMobileDocumentsEnabled && { stocks }),
    }),
  ),
  completeRoute: post(
    ({ routeId }: OnRoute & { readonly actualComplete: Time; readonly amountReceived: number }) =>
      path`/Route/${routeId}/Complete`,
    ({ actualComplete, amountReceived }) => ({ actualComplete, amountReceived }),
  ),
  reopenRoute: post(
    ({ routeId }: OnRoute) => path`/Route/ReopenRoute/${routeId}`,
    () => ({}),
  ),

  sendRouteDelay: post('/RouteDelay', ({ routeId, stopId, delayReasonId, ...delay }: Delay) => ({
    route: { id: routeId },
    delayReason: { id: delayReasonId },
    delayMinutes: delay.delayMinutes,
    delayType: delay.delayType,
    ...(stopId && { stop: { id: stopId } }),
  })),
  informNextStop: post(
    ({ routeId, stopKey }: NextStop) => path`/Route/${routeId}/Stop/${stopKey}/InformNextStop`,
    ({ confirmedDate, lastRouteSync, suggestionConfirmed, proactiveRouteOptApplied }) => ({
      confirmedDate,
      lastRouteSync,
      suggestionConfirmed,
      proactiveRouteOptApplied,
    }),
  ),
  sendStopsToReorder: post(
    ({ routeId }: NewSequence) => path`/Route/${routeId}/ResequenceStops`,
    ({ stops }) =>
      Object.values(stops).map(({ key, plannedSequenceNum }) => ({ stopKey: key, plannedSequenceNum })),
  ),
}
