import { isRecord } from '../../util/record'
import { first } from '../answers'
import { dropOddFields, isId } from '../fields'
import { isFailed } from '../http'
import { get, type Operation, path, query } from '../operation'
import { createFilters, where } from '../query'
import type { Id, Ref, RouteRecord } from '../records'
import { type Normalized, normalizeRoute } from '../schemas'
import { type RouteDetailsRequest, type RouteLoadPayload, routeLoadPayload } from './routePayload'

interface RouteWithFeatures {
  readonly route: RouteRecord
  readonly featureStates?: readonly { readonly name: string; readonly enabled: boolean }[]
}

/** Older servers send the bare route. */
function unwrap(data: unknown): { readonly route?: unknown; readonly featureStates?: unknown } {
  if (!isRecord(data)) return { route: data }
  if ('route' in data) return data
  const { featureStates: _, ...route } = data
  return { route }
}

const PLAN = ['stops', 'orders', 'lineItems']

/** What an odd answer lacks would be taken for gone: the driver's plan comes as a whole, or not at all. */
const isWhole = (record: unknown): boolean =>
  isRecord(record) &&
  isId(record.id) &&
  PLAN.every(name => {
    const list = record[name] ?? []
    return Array.isArray(list) && list.every(isWhole)
  })

/** Some servers leave out empty lists: the office has taken all orders off a stop, or all goods off an order. */
const withEmptyLists = (route: RouteRecord): RouteRecord => ({
  ...route,
  stops: route.stops?.map(({ orders = [], ...stop }) => ({
    ...stop,
    orders: orders.map(order => ({ lineItems: [], ...order })),
  })),
})

/** So the server says that there's no such route any more. */
const isEmpty = (route: unknown): boolean => isRecord(route) && !Object.values(route).flat().some(Boolean)

/** Loads a route into tables. An answer without a route has no table of routes. */
const loadRoute =
  <Args>(payloadOf: (args: Args) => RouteLoadPayload): Operation<Args, Normalized> =>
  async (server, args) => {
    const answer = await server.send({
      method: 'POST',
      path: '/ApplicationLoadDriver',
      body: payloadOf(args),
    })
    if (isFailed(answer)) return answer
    const sent = unwrap(answer.data)
    if (!isWhole(sent.route) && !isEmpty(sent.route)) return { error: { message: 'The answer is no route' } }
    const { route, featureStates } = dropOddFields(sent) as RouteWithFeatures
    const proactiveRouteOptEnabled = featureStates?.find(
      ({ name }) => name === 'PROACTIVE_ROUTE_OPTIMIZATION',
    )?.enabled
    return {
      data: normalizeRoute({
        ...server.normalizeLoadedRoute(withEmptyLists(route)),
        ...(proactiveRouteOptEnabled !== undefined && { proactiveRouteOptEnabled }),
      }),
    }
  }

interface RouteSyncRequest {
  readonly routeId: Id
  readonly payloadFilter?: Omit<RouteLoadPayload, 'routeId'>
}

export const routeOperations = {
  fetchRouteDetails: loadRoute<RouteDetailsRequest>(routeLoadPayload),
  /** Asks only for what the office may have changed. */
  syncRouteByNotification: loadRoute<RouteSyncRequest>(({ routeId, payloadFilter }) => ({
    ...payloadFilter,
    routeId,
  })),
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
    (line: unknown) => (typeof line === 'string' ? line : undefined),
  ),
}
