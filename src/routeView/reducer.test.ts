import { expect, test } from 'vitest'
import { act } from '../route/testRecords'
import type { Action } from '../store/action'
import type { RootState } from '../store/state'
import {
  ASSIGN_EQUIPMENT,
  CREATE_TRAILVIEW_ROUTE,
  changeFilter,
  changeRouteSelection,
  changeRouteViewDateFilter,
  FETCH_ROUTE_VIEWS,
  FETCH_STARTED_ROUTE_VIEWS,
  READ_GPS_ROUTE_ORIGIN,
  type RouteView,
  updateRouteViewStatus,
} from './actions'
import { reducer, restore } from './reducer'
import { getActiveRouteView, getFilteredRouteViews, isBuiltOnTheGo, isRoutesNotFound } from './selectors'

const view = (id: number, date: string): RouteView => ({
  route: { id, key: `RT-12${id}`, date },
  primaryEquipment: { id, key: `trk9${id}` },
})
const [first, second] = [view(1, '2024-05-10'), view(2, '2024-05-11')]
const offer = (...views: readonly RouteView[]) =>
  act(FETCH_ROUTE_VIEWS.SUCCEEDED, {
    args: undefined as never,
    data: Object.fromEntries(views.map(each => [each.route.id, each])),
  })
const after = (...actions: readonly Action[]) =>
  ({ routeView: actions.reduce(reducer, reducer.initialState) }) as RootState

test('routes are found by key, equipment and day', () => {
  const find = (...filters: readonly Action[]) =>
    getFilteredRouteViews(after(offer(first, second), ...filters)).map(({ route }) => route.id)
  expect(find()).toEqual([1, 2])
  expect(find(changeFilter('  rt-121 '))).toEqual([1])
  expect(find(changeFilter('TRK92'))).toEqual([2])
  expect(find(changeRouteViewDateFilter('2024-05-11'))).toEqual([2])
})

test('the active route is the selected one while it is offered, else the first', () => {
  const selected = [offer(first, second), changeRouteSelection(second, true)]
  const activeId = (...actions: readonly Action[]) => getActiveRouteView(after(...actions))?.route.id
  expect(activeId(offer(first, second))).toBe(1)
  expect(activeId(...selected)).toBe(2)
  expect(activeId(...selected, offer(first))).toBe(1)
  const assigned = after(
    offer(first),
    act(ASSIGN_EQUIPMENT.SUCCEEDED, { args: { equipment: { id: 9 } }, data: [] }),
  )
  expect(assigned.routeView.routeViewSelected?.primaryEquipment).toEqual({ id: 9 })
  const started = after(...selected, updateRouteViewStatus(2, 'STARTED'))
  expect(getActiveRouteView(started)?.route.status).toBe('STARTED')
})

test('to find no route is news only to someone who looked for one', () => {
  const login = (fetchedFromLogin: boolean) =>
    act(FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED, { args: { login: 'ann', fetchedFromLogin }, data: {} })
  expect([offer(), login(false), login(true)].map(answer => isRoutesNotFound(after(answer)))).toEqual([
    true,
    true,
    false,
  ])
})

test('a route without a plan is known as such when the server offers it again', () => {
  const made = act(CREATE_TRAILVIEW_ROUTE.SUCCEEDED, { args: undefined as never, data: { 2: second } })
  expect(isBuiltOnTheGo(after(made, offer(second)))).toBe(true)
  expect(isBuiltOnTheGo(after(made, offer(first)))).toBe(false)
})

test("a search that fails takes nothing away, and doesn't say that there is no route", () => {
  const search = { args: undefined as never }
  const failed = after(
    offer(first),
    act(FETCH_ROUTE_VIEWS.REQUESTED, search),
    act(FETCH_ROUTE_VIEWS.FAILED, { ...search, error: {} }),
  )
  expect([getActiveRouteView(failed)?.route.id, isRoutesNotFound(failed)]).toEqual([1, false])
})

test('no position leaves the origin as it was', () => {
  const read = (data: -1 | { latitude: number; longitude: number }) =>
    act(READ_GPS_ROUTE_ORIGIN.SUCCEEDED, { args: [], data })
  const position = { latitude: 1, longitude: 2 }
  expect(after(read(position), read(-1)).routeView.trailviewCoordinates).toEqual(position)
})

test('an empty selection of an older app is none', () => {
  expect(restore(reducer.initialState, { routeViewSelected: {} })).toEqual(reducer.initialState)
})
