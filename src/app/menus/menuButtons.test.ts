import { describe, expect, it } from 'vitest'
import { saveLastCompletedRouteId, selectBulkStop, selectStop } from '../../route/actions'
import { load, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import type { HoursOfServiceType, UserConfiguration } from '../../server/configurationRecords'
import type { RouteRecord } from '../../server/records'
import type { Action } from '../../store/action'
import type { RootState } from '../../store/state'
import type { PageName } from '../../ui/pages'
import { stateWith } from '../testState'
import { getMenuButtons } from './menuButtons'

interface Situation {
  readonly status?: RootState['driver']['status']
  readonly hosType?: Partial<HoursOfServiceType>
  readonly configuration?: UserConfiguration
  readonly route?: RouteRecord
  readonly driverDid?: readonly Action[]
  readonly isLoggedIn?: boolean
}

const initial = stateWith({})

/** On duty, where nobody records hours of service, unless told otherwise. */
function offered(page: PageName, situation: Situation = {}): string {
  const {
    status = 'ON_DUTY',
    hosType,
    configuration = {},
    route,
    driverDid = [],
    isLoggedIn = true,
  } = situation
  const state = stateWith({
    ui: { ...initial.ui, navigationStack: [{ component: page, key: 'top' }] },
    driver: { ...initial.driver, status },
    security: { ...initial.security, isLoggedIn },
    configuration: {
      ...initial.configuration,
      userConfiguration: configuration,
      hosTypes: hosType ? { 1: { id: 1, description: 'Day', ...hosType } } : {},
    },
    route: reduceAll(initial.route, ...(route ? [load(route)] : []), ...driverDid),
  })
  return getMenuButtons(state)
    .map(({ key }) => key)
    .join(' ')
}

const arrived = { actualArrival: '2024-05-10T09:00:00.000Z' }
const done = makeRoute([makeStop(1, { ...arrived, actualDeparture: '2024-05-10T09:30:00.000Z' })])
const atStop = (fields: Parameters<typeof makeStop>[1]): Situation => ({
  route: makeRoute([makeStop(1, fields), makeStop(2)]),
  driverDid: [selectStop({ id: 1, key: 'S1' })],
})

describe('the "More" menu', () => {
  it.each<[string, PageName, Situation, string]>([
    ['before duty', 'RouteLoadPage', { status: 'OFF_DUTY', hosType: {} }, 'on-duty'],
    ['before duty, without hours', 'RouteLoadPage', { status: 'OFF_DUTY' }, ''],
    ['on duty, without a route', 'RouteLoadPage', { hosType: {} }, 'driving off-duty'],
    [
      'on duty, with all breaks',
      'RouteAtAGlancePage',
      {
        hosType: {
          allowLunchAppointment: true,
          allowBreakAppointment: true,
          allowWaitAppointment: true,
          inferDriveTimeBasedRouteActions: true,
        },
        route: makeRoute([], { status: 'NOT_STARTED' }),
      },
      'lunch break wait helpers off-duty',
    ],
    [
      'duty that begins with the route',
      'RouteLoadPage',
      { status: 'OFF_DUTY', hosType: {}, configuration: { startHosOnStartRoute: true } },
      '',
    ],
    ['the choice of a route', 'RouteSelectionPage', { hosType: {} }, ''],
    ['a completed route', 'RouteLoadPage', { driverDid: [saveLastCompletedRouteId(9)] }, 'route-review'],

    [
      'the origin not yet left',
      'StopListPage',
      { route: makeRoute(undefined, { status: 'STARTED' }) },
      'take-picture addLocation stock',
    ],
    [
      'pending stops',
      'StopListPage',
      { route: makeRoute() },
      'arrive-at-dc cancel-all-stops take-picture addLocation stock',
    ],
    [
      'no stop left but the one at which the driver is',
      'StopListPage',
      { route: makeRoute([makeStop(1, arrived)]) },
      'arrive-at-dc take-picture addLocation stock',
    ],
    [
      'the last stop is the destination',
      'StopListPage',
      { route: makeRoute(undefined, { lastStopIsDestination: true }) },
      'cancel-all-stops take-picture addLocation stock',
    ],
    [
      'stops selected',
      'StopListPage',
      { route: makeRoute(), driverDid: [selectBulkStop({ stopKeys: ['S1'] })] },
      'arrive-at-dc cancel-all-stops cancel-selected-stops take-picture addLocation stock',
    ],
    ['no stop left', 'StopListPage', { route: done }, 'arrive-at-dc add-stop take-picture addLocation stock'],
    [
      'no stop left, none may be added, documents may be printed',
      'StopListPage',
      { route: done, configuration: { driverCanAddNewStops: false, allowDocumentsByDriver: true } },
      'arrive-at-dc take-picture addLocation stock document-report',
    ],
    [
      'logged out',
      'StopListPage',
      { route: makeRoute(), isLoggedIn: false },
      'arrive-at-dc cancel-all-stops',
    ],

    [
      'a stop that is still to come',
      'StopArrivalDetailsPage',
      atStop({}),
      'loan-container add-order cancelStop navigation take-picture addLocation stock',
    ],
    [
      'at the stop',
      'StopArrivalDetailsPage',
      atStop(arrived),
      'pickupProducts loan-container add-order redeliver undeliver take-picture addLocation stock',
    ],
    [
      'at a stop that is a break',
      'StopArrivalDetailsPage',
      atStop({ ...arrived, stopType: { id: 6, type: 'PAID_BREAK' } }),
      'pickupProducts take-picture addLocation stock',
    ],
    [
      'a stop that is done',
      'StopArrivalDetailsPage',
      atStop({ ...arrived, actualDeparture: '2024-05-10T09:30:00.000Z' }),
      'navigation take-picture addLocation stock',
    ],
    [
      'items of a stop',
      'StopArrivalItemDetailsPage',
      atStop(arrived),
      'pickupProducts take-picture addLocation stock',
    ],
  ])('%s, on the %s', (_, page, situation, buttons) => {
    expect(offered(page, situation)).toBe(buttons)
  })
})
