import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { RouteView } from '../../../routeView/actions'
import {
  getActiveDetailLevel,
  getActiveRouteId,
  getActiveRouteStatus,
  getActiveRouteTotalStops,
  getAllAdditionalMaterials,
  getAllStops,
  getCurrentMapCenter,
  getNeededAssignment,
  getRouteCenterCoordinates,
  isForroEnabled,
  isRouteUpToDate,
} from '../../selectors'
import { load, makeRoute, makeStop, reduceAll } from '../../testRecords'

const empty = stateWith({})

test('without a route there is nothing to do yet', () => {
  expect([getActiveRouteId(empty), getActiveRouteStatus(empty), getAllStops(empty)]).toEqual([
    undefined,
    'NOT_STARTED',
    [],
  ])
  expect(getActiveRouteTotalStops(empty)).toBe(0)
})

it.each([
  [undefined, false],
  ['2024-05-10T07:55:00.000Z', true],
  ['2024-05-10T07:54:59.000Z', false],
  ['2024-05-10T09:00:00.000Z', true],
])('a route that was loaded at %s is up to date at eight: %s', (lastSyncDate, isUpToDate) => {
  const { route } = empty
  const state = { ...empty, route: { ...route, entities: { ...route.entities, lastSyncDate } } }
  expect(isRouteUpToDate(state, '2024-05-10T08:00:00.000Z')).toBe(isUpToDate)
})

test('the next stop is suggested when the route says how', () => {
  const isEnabled = (proactiveRouteOptConfig: object) =>
    isForroEnabled(
      stateWith({
        route: reduceAll(undefined, load(makeRoute(undefined, { proactiveRouteOptConfig } as object))),
      }),
    )
  expect([isEnabled({}), isEnabled({ id: 3 })]).toEqual([false, true])
})

it.each([
  ['LineItem', [makeStop(1)], 'LINE_ITEM'],
  ['LINE_ITEM', [makeStop(1, { orders: [{ id: 10 }] })], 'ORDER'],
  ['LINE_ITEM', [makeStop(1, { orders: [] })], 'STOP'],
  ['ORDER', [makeStop(1)], 'ORDER'],
  ['STOP', [makeStop(1)], 'STOP'],
])('the company wants items checked by %s: with such a route it is %s', (detailLevel, stops, level) => {
  const state = stateWith({
    route: reduceAll(undefined, load(makeRoute(stops))),
    configuration: { ...empty.configuration, userConfiguration: { detailLevel } },
  })
  expect(getActiveDetailLevel(state)).toBe(level)
})

test('an additional material lies in the slot of its unit', () => {
  const sizeAlias = { id: 2, key: 'UN', preferredSize: 2 } as const
  const additionalMaterials = [{ id: 1, quantity: 5, sizeAlias }, { id: 2 }]
  const state = stateWith({
    route: reduceAll(undefined, load(makeRoute(undefined, { additionalMaterials }))),
  })
  expect(getAllAdditionalMaterials(state)).toMatchObject({
    1: { preferredSize: 2, plannedSize2: 5, size2AliasConfig: { key: 'UN' } },
    2: { preferredSize: 1, plannedSize1: 0 },
  })
})

describe('the map', () => {
  const withPath = (routePath?: string, latitude = 0) => {
    const location = { id: 501, latitude, longitude: 7.6 }
    const route = reduceAll(undefined, load(makeRoute([makeStop(1, { location })])))
    return stateWith({ route: { ...route, routePath, stop: { ...route.stop, currentStopSwiped: 'S1' } } })
  }
  /** [38.5, -120.2], [40.7, -120.95], [43.252, -126.453] */
  const path = '_izlhA~rlgdF_{geC~ywl@_kwzCn`{nI'

  test('shows the whole path', () => {
    const { center, bounds } = getRouteCenterCoordinates(withPath(path))
    expect(center[0]).toBeCloseTo(40.817333)
    expect(center[1]).toBeCloseTo(-122.534333)
    expect(bounds).toEqual([
      [38.5, -126.453],
      [43.252, -120.2],
    ])
  })

  it.each([
    ['no path', undefined, { center: [0, 0] }],
    ['one point', '_izlhA~rlgdF', { center: [38.5, -120.2] }],
    ['the same point twice', '_izlhA~rlgdF??', { center: [38.5, -120.2] }],
  ])('has no corners with %s', (_, routePath, view) => {
    expect(getRouteCenterCoordinates(withPath(routePath))).toEqual(view)
  })

  test('turns to the stop on the card, as far as its place is known', () => {
    expect(getCurrentMapCenter(withPath(undefined, 45.1))).toEqual({ center: [45.1, 7.6] })
    expect(getCurrentMapCenter(withPath('_izlhA~rlgdF'))).toEqual({ center: [38.5, 7.6] })
  })
})

describe('who is still to be assigned to the chosen route', () => {
  const driver = { id: 1 }
  const primaryEquipment = { id: 2 }
  it.each<[string, object | undefined, string | null]>([
    ['no route', undefined, 'driverAndEnquipment'],
    ['the driver of the route', { primaryEquipment, route: { driverAssignments: [{ driver }] } }, null],
    ['a helper', { primaryEquipment, route: { helperAssignments: [{ helper: driver }] } }, null],
    ['assigned on this phone', { primaryEquipment, primaryDriver: driver, route: {} }, null],
    ['another driver', { primaryEquipment, route: { driverAssignments: [{ driver: { id: 9 } }] } }, 'driver'],
    ['other equipment', { primaryEquipment: { id: 9 }, primaryDriver: driver, route: {} }, 'equipment'],
    ['no equipment', { primaryDriver: driver, route: {} }, 'equipment'],
  ])('%s', (_, view, needed) => {
    const state = stateWith({
      driver: { ...empty.driver, driver },
      equipment: { ...empty.equipment, equipmentSelected: { id: 2 } },
      routeView: { ...empty.routeView, routeViewSelected: view as RouteView | undefined },
    })
    expect(getNeededAssignment(state)).toBe(needed)
  })
})
