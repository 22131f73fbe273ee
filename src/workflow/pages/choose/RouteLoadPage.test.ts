import { describe, expect, it } from 'vitest'
import { fulfillApiCall } from '../../../calls/connectivity/actions'
import { FETCH_USER_CONFIGURATION } from '../../../configuration/actions'
import { createTestApp } from '../../../login/testApp'
import { EQUIPMENT_LOAD_SUBMITTED, FETCH_STARTED_ROUTE_VIEWS } from '../../../routeView/actions'
import type { RouteViewRecord } from '../../../server/operations/routeViews'
import type { RouteStatus, Table } from '../../../server/records'
import { ROUTE_LOAD_SUBMITTED } from '../../../ui/actions'
import { mustNameRoute, submitTruck } from './RouteLoadPage'

const truck = { id: 3, key: 'TRUCK-1' }

describe('the page at which the day begins, where routes have to be named', () => {
  it.each<[string, RouteStatus | undefined, typeof truck | undefined, boolean, string]>([
    ['no route was found', undefined, undefined, true, ROUTE_LOAD_SUBMITTED],
    ['a route waits', 'NOT_STARTED', undefined, true, ROUTE_LOAD_SUBMITTED],
    ['a route under way has no truck', 'STARTED', undefined, false, EQUIPMENT_LOAD_SUBMITTED],
    ['a route under way has its truck', 'DEPARTED_ORIGIN', truck, false, ROUTE_LOAD_SUBMITTED],
    ['the route is completed', 'COMPLETED', undefined, false, ROUTE_LOAD_SUBMITTED],
  ])('%s', async (_, status, primaryEquipment, asksForRoute, submitted) => {
    const app = await createTestApp()
    const found: Table<RouteViewRecord> = status
      ? { 5: { route: { id: 5, key: 'R5', status }, primaryEquipment } }
      : {}
    app.send(
      fulfillApiCall(FETCH_USER_CONFIGURATION.SUCCEEDED, {}, { routeListCriteria: 'ROUTE' }),
      fulfillApiCall(FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED, { login: 'dana', fetchedFromLogin: true }, found),
    )
    const state = app.read(all => all)
    expect(mustNameRoute(state)).toBe(asksForRoute)
    expect(submitTruck('R7')({ state, now: '' }).type).toBe(submitted)
  })
})
