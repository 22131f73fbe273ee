import { makeStop } from './factory'
import { type Failure, unknownRecord } from './failures'
import { byId } from './operation'
import type { CallName } from './operations'
import { append } from './operations/stops'
import type { Data, Id, Notification, Route, Stop } from './records'
import { sumUpRoute } from './sizes'
import type { World } from './world'

type AnyCall = CallName | 'any'

/** What a tester can do to the server, and the office to the driver's day. */
export interface Control {
  /** Refuses a call without doing anything; once, if not told otherwise. */
  refuse(call: AnyCall, failure: Failure, times?: number): void
  /** Answers later, until the faults are cleared if not told otherwise. */
  delay(call: AnyCall, milliseconds: number, times?: number): void
  /** Does what it is asked for, but the answer never arrives; once, if not told otherwise. */
  loseAnswer(call: AnyCall, times?: number): void
  clearFaults(): void
  /** Connections to the REST interface fail from now on; the app's files are served all the same. */
  stop(): void
  start(): void
  /** Nobody is logged in any more. */
  expireSessions(): void
  /** Decides all requests that wait for a manager: "APPROVED", "PAUSED" or any other word for a no. */
  decideApprovals(status: string): void
  /** Tells all registered phones something about a record. */
  notify(type: string, action: string, id: Id): Notification[]
  /** Adds a visit to the end of the running route, or of the one that is named. */
  addStop(routeId?: Id, locationId?: Id): Stop
  removeStop(stopId: Id): void
  completeRoute(routeId?: Id): void
  configure(changes: Readonly<Record<string, unknown>>): void
  /** Whether managers must approve cancellations and redeliveries. */
  requireApprovals(isRequired: boolean): void
  releaseSurveys(areReleased: boolean): void
  /** The day begins anew; only the phones stay registered for messages. */
  reset(): void
}

const APPROVALS = {
  enableConfigs: true,
  approvingWaitingTime: 1,
  enableReasonsToCancelAStop: true,
  enableAllReasonsToCancelStops: true,
  enableReasonsToRedelivery: true,
  enableAllReasonsToRedelivery: true,
}

/** The route that the office would mean: the one under way, else the first. */
function currentRoute({ routes }: Data, id: Id | undefined): Route {
  if (id !== undefined) return byId('Route', routes, id)
  const route = routes.find(({ status }) => status !== 'NOT_STARTED' && status !== 'COMPLETED') ?? routes[0]
  if (!route) throw unknownRecord('Any route')
  return route
}

export function createControl(world: World, createData: () => Data): Control {
  const callOf = (call: AnyCall) => (call === 'any' ? undefined : call)

  function notify(type: string, action: string, id: Id) {
    const { data } = world
    const content = JSON.stringify({ body: { id } })
    const notifications = Object.entries(data.lastSequences).map(([pushKey, last]) => {
      const sequence = last + 1
      data.lastSequences[pushKey] = sequence
      return { id: data.nextId('notification'), pushKey, sequence, type, action, content }
    })
    data.notifications.push(...notifications)
    return notifications
  }

  return {
    refuse(call, failure, times = 1) {
      world.faults.push({ kind: 'refuse', call: callOf(call), failure, times })
    },
    delay(call, milliseconds, times = Number.POSITIVE_INFINITY) {
      world.faults.push({ kind: 'delay', call: callOf(call), milliseconds, times })
    },
    loseAnswer(call, times = 1) {
      world.faults.push({ kind: 'loseAnswer', call: callOf(call), times })
    },
    clearFaults() {
      world.faults = []
    },
    stop() {
      world.isRunning = false
    },
    start() {
      world.isRunning = true
    },
    expireSessions: () => world.sessions.clear(),
    decideApprovals(status) {
      for (const request of world.data.approvalRequests) {
        if (request.status !== 'PENDING' && request.status !== 'PAUSED') continue
        request.status = status
        notify('APPROVAL_REQUEST', 'UPDATE', request.id)
      }
    },
    notify,
    addStop(routeId, locationId) {
      const { data } = world
      const route = currentRoute(data, routeId)
      const isNew = (id: Id) => route.stops.every(({ location }) => location?.id !== id)
      const location =
        locationId === undefined
          ? (data.locations.find(({ id }) => id !== route.origin?.id && isNew(id)) ?? data.locations[0])
          : byId('Location', data.locations, locationId)
      const stop = append(route, makeStop(data, { location }))
      notify('STOP', 'ADD_STOP', stop.id)
      return stop
    },
    removeStop(stopId) {
      const route = world.data.routes.find(({ stops }) => stops.some(({ id }) => id === stopId))
      if (!route) throw unknownRecord(`Stop ${stopId}`)
      route.stops = route.stops.filter(({ id }) => id !== stopId)
      route.totalStops = route.stops.length
      sumUpRoute(route)
      notify('STOP', 'REMOVE_STOP', stopId)
    },
    completeRoute(routeId) {
      const route = currentRoute(world.data, routeId)
      Object.assign(route, { status: 'COMPLETED', actualComplete: world.now().toISOString() })
      notify('ROUTE', 'UPDATE', route.id)
    },
    configure(changes) {
      Object.assign(world.data.userConfiguration, changes)
    },
    requireApprovals(isRequired) {
      world.data.approvalConfiguration = isRequired ? APPROVALS : {}
    },
    releaseSurveys(areReleased) {
      const releasedDate = areReleased ? world.now().toISOString() : undefined
      for (const survey of world.data.surveys)
        Object.assign(survey, { releasedDate, userReleased: areReleased ? { id: 1 } : undefined })
    },
    reset() {
      world.data = { ...createData(), lastSequences: world.data.lastSequences }
      Object.assign(world, { isRunning: true, faults: [], received: [], reports: [] })
      world.sessions.clear()
    },
  }
}
