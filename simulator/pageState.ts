import type { Control } from './control'
import { FAILURES } from './failures'
import { approvalCodeOf, settingsOf } from './office'
import { CALL_NAMES } from './operations'
import { isWaiting } from './operations/approvals'
import { isDone } from './operations/stops'
import type { Data, Route, Stop } from './records'
import { PASSWORD } from './seed/people'
import { names, type World } from './world'

const nameOf = ({ location, stopType }: Stop) => location?.description ?? stopType.description

const summaryOf = ({ id, key, status, stops, driverAssignments }: Route) => ({
  id,
  key,
  status,
  driver: driverAssignments.map(({ driver }) => driver.name).join(', '),
  stops: stops.map(stop => ({
    id: stop.id,
    key: stop.key,
    name: nameOf(stop),
    isOpen: !isDone(stop),
  })),
})

/** What is turned on and off by a power of its own. */
const switchesOf = (data: Data): readonly [text: string, power: keyof Control, isOn: boolean][] => [
  ['Managers must approve', 'requireApprovals', data.approvalConfiguration.enableConfigs === true],
  ['The server suggests the next stop', 'suggestNextStops', data.routes.some(isOptimised)],
  ['There is a chat', 'offerChat', data.nodeConfiguration.hostname !== undefined],
  ['There is a newer app', 'offerUpdate', data.appVersion.url !== undefined],
]
const isOptimised = ({ proactiveRouteOptConfig }: Route) => proactiveRouteOptConfig !== undefined

const isSwitch = ([, value]: readonly [string, unknown]) => typeof value === 'boolean'

/** What the control page shows, with the requests that came after the given one. */
export function pageState(
  { data, now, isRunning, faults, received, reports, sessions }: World,
  after: number,
) {
  const stops = data.routes.flatMap(route => route.stops)
  return {
    isRunning,
    faults,
    /** Falls when the day begins anew. */
    count: received.length,
    requests: received
      .filter(({ number }) => number > after)
      .map(request => ({
        ...request,
        customers: [...new Set(stops.filter(({ key }) => names(request, key)).map(nameOf))],
      })),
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
    approvals: data.approvalRequests.filter(isWaiting),
    switches: switchesOf(data),
    surveys: data.surveys.map(({ title, surveyApplyRules, releasedDate }) => ({
      title,
      triggers: surveyApplyRules.map(({ surveyType }) => surveyType),
      isReleased: releasedDate !== undefined,
    })),
    settings: settingsOf(data).flatMap(Object.entries).filter(isSwitch),
    calls: CALL_NAMES,
    failures: FAILURES,
  }
}
