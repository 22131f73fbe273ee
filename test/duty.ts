import { beforeEach } from 'vitest'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { submitHosCountdownEvent } from '../src/driver/actions'
import { FETCH_EQUIPMENT } from '../src/equipment/actions'
import * as equipment from '../src/equipment/selectors'
import { getDriversDutyTime, startHelpersDuty } from '../src/helpers/assignment'
import { countDownToHosEvent, startDuty } from '../src/hours/hosEvents'
import type { HosEventType } from '../src/server/operations/hoursOfService'
import { HELPER_LOGIN } from '../src/session/security/actions'
import { submitRouteLoad } from '../src/ui/actions'
import {
  getStartDutyPopupVisible,
  helperAssignmentPopUpSelectors,
  helperLoginPopUpSelectors,
} from '../src/ui/selectors'
import { app, logIn, route, simulator, startEachTestAnew, until } from './driverApp'

// What the driver and the helpers do for their working hours, as the dialogs send it.

export const HOUR = 60 * 60_000
export const PASSWORD = 'Camion-12'

/** Nobody is on duty yet, and it doesn't begin with the route. */
export function startEachDutyAnew() {
  startEachTestAnew()
  beforeEach(() => {
    simulator.data.hosEvents = []
    simulator.control.configure({ startHosOnStartRoute: false })
  })
}

export function person(login: string) {
  const driver = simulator.data.drivers.find(each => each.login === login)
  if (!driver) throw new Error(`No ${login}`)
  return driver
}
export const planHelpers = (...logins: readonly string[]) => {
  route().helperAssignments = logins.map((login, index) => ({ id: 900 + index, helper: person(login) }))
}
/** Whom the dialog asks for a password. */
export const asked = () => {
  const { isVisible, helperUsername } = app.read(helperLoginPopUpSelectors.getData)
  return isVisible ? helperUsername : undefined
}
export const givePassword = (password = PASSWORD) =>
  app.send(({ state }) => {
    const { helperId = 0, helperUsername: username = '' } = helperLoginPopUpSelectors.getData(state)
    return requestApiCall('helperLogin', { username, password, helperId }, HELPER_LOGIN)
  })
export async function givePasswords(...logins: readonly string[]) {
  for (const login of logins) {
    await until(() => asked() === login)
    givePassword()
  }
  await until(() => !asked())
}

export async function loadRoute() {
  app.send(requestApiCall('fetchEquipment', { equipmentKey: 'TRUCK-1' }, FETCH_EQUIPMENT))
  await until(() => !app.read(equipment.isFetching))
  app.send(submitRouteLoad())
}
/** The driver is at work, and the route is on the phone. */
export async function beginDay() {
  await logIn(app, simulator)
  await until(() => app.read(getStartDutyPopupVisible))
  app.send(startDuty)
  await loadRoute()
}
/** They're asked since when, and for their passwords. */
export async function beginHelpersDuty(...logins: readonly string[]) {
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  app.send(startHelpersDuty(getDriversDutyTime))
  await givePasswords(...logins)
}
export const isRouteOpen = () =>
  app.page() === 'TransportSelectionPage' || app.page() === 'RouteAtAGlancePage'

export function record(event: HosEventType) {
  app.send(countDownToHosEvent(event), submitHosCountdownEvent())
}
