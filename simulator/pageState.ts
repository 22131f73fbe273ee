import { Secret, TOTP } from 'otpauth'
import { FAILURES } from './failures'
import { CALL_NAMES } from './operations'
import type { Driver, Route } from './records'
import { PASSWORD } from './seed/people'
import type { World } from './world'

/** What a supervisor would read out to a driver without a network. */
const approvalCodeOf = ({ id }: Driver, now: Date) =>
  new TOTP({ secret: Secret.fromLatin1(String(id)), algorithm: 'SHA1', digits: 6, period: 1800 }).generate({
    timestamp: now.getTime(),
  })

const summaryOf = ({ id, key, status, stops, driverAssignments }: Route) => ({
  id,
  key,
  status,
  driver: driverAssignments.map(({ driver }) => driver.name).join(', '),
  stops: stops.map(({ id, location, stopType, actualDeparture }) => ({
    id,
    name: location?.description ?? stopType.description,
    isOpen: actualDeparture === undefined,
  })),
})

/** What the control page shows, with the requests that came after the given one. */
export function pageState(
  { data, now, isRunning, faults, received, reports, sessions }: World,
  after: number,
) {
  return {
    isRunning,
    faults,
    /** Falls when the day begins anew. */
    count: received.length,
    requests: received.filter(({ number }) => number > after),
    reports,
    loggedIn: [...new Set(sessions.values())],
    users: data.users.map(({ login, isExpired }) => {
      const driver = data.drivers.find(driver => driver.login === login)
      return {
        login,
        isExpired,
        role: driver ? driver.driverType.toLowerCase() : 'no driver',
        approvalCode: driver?.driverType === 'DRIVER' ? approvalCodeOf(driver, now()) : undefined,
      }
    }),
    password: PASSWORD,
    equipment: data.equipment.filter(({ enabled }) => enabled).map(({ key }) => key),
    routes: data.routes.map(summaryOf),
    approvals: data.approvalRequests.filter(({ status }) => status === 'PENDING' || status === 'PAUSED'),
    areApprovalsRequired: data.approvalConfiguration.enableConfigs === true,
    areSurveysReleased: data.surveys.some(({ releasedDate }) => releasedDate),
    configuration: Object.entries(data.userConfiguration).filter(([, value]) => typeof value === 'boolean'),
    calls: CALL_NAMES,
    failures: FAILURES,
  }
}
