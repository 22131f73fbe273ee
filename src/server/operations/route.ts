import { isRecord } from '../../util/record'
import { asSent, first } from '../answers'
import { isFailed } from '../http'
import { get, type Operation, path, post, query } from '../operation'
import { createFilters, where } from '../query'
import type { Id, Ref, RouteRecord } from '../records'
import { type Normalized, normalizeRoute } from '../schemas'
import { type RouteDetailsRequest, type RouteLoadPayload, routeLoadPayload } from './routePayload'

interface RouteWithFeatures {
  readonly route: RouteRecord
  readonly featureStates?: readonly { readonly name: string; readonly enabled: boolean }[]
}

const postRouteLoad = post(
  '/ApplicationLoadDriver',
  (payload: RouteLoadPayload) => payload,
  asSent<RouteWithFeatures | RouteRecord | undefined>,
)

/** Loads a route into tables. An answer without a route has no table of routes. */
const loadRoute =
  <Args>(
    payloadOf: (args: Args) => RouteLoadPayload,
    hasRoute: (args: Args) => boolean,
  ): Operation<Args, Normalized> =>
  async (server, args) => {
    const answer = await postRouteLoad(server, payloadOf(args))
    if (isFailed(answer)) return answer
    const { data } = answer
    const { route, featureStates } =
      isRecord(data) && 'route' in data ? (data as RouteWithFeatures) : { route: data as RouteRecord }
    // Only a record without any fields of a route says that there's none any more.
    if (!isRecord(route)) return { error: { message: 'The answer is no route' } }
    const proactiveRouteOptEnabled = featureStates?.find(
      ({ name }) => name === 'PROACTIVE_ROUTE_OPTIMIZATION',
    )?.enabled
    return {
      data: normalizeRoute({
        ...server.normalizeLoadedRoute(route, hasRoute(args)),
        ...(proactiveRouteOptEnabled !== undefined && { proactiveRouteOptEnabled }),
      }),
    }
  }

interface RouteSyncRequest {
  readonly routeId: Id
  readonly payloadFilter?: Omit<RouteLoadPayload, 'routeId'>
}

export const routeOperations = {
  fetchRouteDetails: loadRoute<RouteDetailsRequest>(routeLoadPayload, args =>
    Boolean(args.hasLoadedRouteBefore),
  ),
  /** Asks only for what the office may have changed. */
  syncRouteByNotification: loadRoute<RouteSyncRequest>(
    ({ routeId, payloadFilter }) => ({ ...payloadFilter, routeId }),
    () => true,
  ),
  /** Whether, and how, the server suggests the next stop. */
  fetchForroConfig: query(
    'Route',
    createFilters(['id', 'proactiveRouteOptConfig.id']),
    ({ routeId }: { readonly routeId: Id }) => where({ attr: 'id', eq: routeId }),
    first<Ref & { readonly proactiveRouteOptConfig?: Ref }>,
  ),
  /** As an encoded polyline. */
  fetchRoutePath: get(
    ({ routeId }: { readonly routeId: Id }) => path`/Route/${routeId}/EncodedPath`,
    asSent<string | undefined>,
  ),
}
