import { dropOddFields } from '../server/fields'
import type { LineItemRecord, OrderRecord, RouteRecord, StopRecord } from '../server/records'
import { type Normalized, normalizeRoute } from '../server/schemas'
import type { Action, ActionType, PayloadOf } from '../store/action'
import { FETCH_ROUTE_DETAILS } from './actions'
import type { Id } from './records'
import { type RouteState, reducer } from './reducer'
import { normalizeLoadedRoute } from './rules/loadedRoute'

// Small records as the server sends them. Their keys and numbers follow from their ids: stop 2 has the key S2, its
// order 20 the key O20, whose line item 200 has the key L200.

const tenCases = { plannedSize1: 10, size1AliasConfig: { id: 1, key: 'CS', preferredSize: 1 } } as const

export const makeLineItem = (id: Id, fields: Partial<LineItemRecord> = {}): LineItemRecord => ({
  id,
  key: `L${id}`,
  lineItemID: `${id}`,
  ...tenCases,
  unitPrice: 2,
  totalPrice: 20,
  sku: { id: 7, key: '0007', description: 'Water', brand: 'Spring', organization: { id: 3 } },
  ...fields,
})

export const makeOrder = (id: Id, fields: Partial<OrderRecord> = {}): OrderRecord => ({
  id,
  key: `O${id}`,
  number: `N${id}`,
  ...tenCases,
  paymentMethod: { id: 4 },
  lineItems: [makeLineItem(id * 10)],
  ...fields,
})

export const makeStop = (id: Id, fields: Partial<StopRecord> = {}): StopRecord => ({
  id,
  key: `S${id}`,
  ...tenCases,
  plannedSequenceNum: id,
  location: { id: 500 + id, key: `C${id}`, description: `Customer ${id}`, consignees: [{ id, name: 'Ann' }] },
  stopType: { id: 5, type: 'DELIVERY' },
  orders: [makeOrder(id * 10)],
  ...fields,
})

export const makeRoute = (
  stops: readonly StopRecord[] = [makeStop(1), makeStop(2), makeStop(3)],
  fields: Partial<RouteRecord> = {},
): RouteRecord => ({
  id: 1,
  key: 'R1',
  status: 'DEPARTED_ORIGIN',
  totalStops: stops.length,
  organization: { id: 3, key: 'ACME' },
  stops,
  ...fields,
})

/** What comes of a route on its way into the store. */
export const answerWith = (route: RouteRecord): Normalized =>
  normalizeRoute(normalizeLoadedRoute(dropOddFields(route)))

type LoadArgs = PayloadOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED>['args']

/** The route comes for the first time, with nothing waiting to be sent, unless told otherwise. */
export const load = (route: RouteRecord, args: Partial<LoadArgs> = {}): Action =>
  act(FETCH_ROUTE_DETAILS.SUCCEEDED, {
    args: { routeId: route.id, ignoreClientSide: true, ...args },
    data: answerWith(route),
  })

/** It comes again. */
export const reload = (route: RouteRecord, args: Partial<LoadArgs> = {}): Action =>
  load(route, { hasLoadedRouteBefore: true, ...args })

/** An action on which something is answered or queued. */
export const act = <Payload>(type: ActionType<Payload>, payload: NoInfer<Payload>): Action => ({
  type,
  payload,
  at: Date.UTC(2024, 4, 10, 8),
})

export const reduceAll = (state: RouteState | undefined, ...actions: readonly Action[]): RouteState =>
  actions.reduce<RouteState>(reducer, state ?? reducer.initialState)
