import { Secret, TOTP } from 'otpauth'
import { makeLineItem, makeOrder, makeStop } from './factory'
import { unknownRecord } from './failures'
import { byId } from './operation'
import { decide, isWaiting } from './operations/approvals'
import { append, isDone, putAt } from './operations/stops'
import type { Data, Driver, Id, Notification, Route, Stop } from './records'
import { sumUpRoute } from './sizes'
import type { World } from './world'

/** What the people in the office can do to the driver's day. Each change of a route is told to the phones. */
export interface Office {
  /** "APPROVED", "PAUSED", "PENDING" or any other word for a no; for all that wait, or for one of them. */
  decideApprovals(status: string, requestId?: Id): void
  /** The code that a supervisor reads out to a driver without a network. */
  readApprovalCode(login: string): string
  /** Tells all registered phones something about a record. */
  notify(type: string, action: string, id: Id): Notification[]
  /** Adds a visit with one order to the end of the running route, or of the one that is named. */
  addStop(routeId?: Id, locationId?: Id): Stop
  removeStop(stopId: Id): void
  /** Makes it the next stop, or the one at this place among the open ones. */
  moveStop(stopId: Id, place?: number): void
  completeRoute(routeId?: Id): void
  /** Settings by their names, of the app, of the working hours and of what may be sold. */
  configure(changes: Readonly<Record<string, unknown>>): void
  /** Whether managers must approve cancellations, redeliveries and returns. */
  requireApprovals(isRequired: boolean): void
  /** All surveys, or those for these triggers. */
  releaseSurveys(areReleased: boolean, triggers?: readonly string[]): void
  /** Whether the server says where to go next. */
  suggestNextStops(areSuggested: boolean): void
  offerChat(isOffered: boolean): void
  /** Whether there is a newer version of the app. */
  offerUpdate(isOffered: boolean): void
}

const APPROVALS = {
  enableConfigs: true,
  approvingWaitingTime: 1,
  enableReasonsToCancelAStop: true,
  enableReasonsToCancelAllStops: true,
  enableAllReasonsToCancelStops: true,
  enableReasonsToRedelivery: true,
  enableAllReasonsToRedelivery: true,
  enableReasonsToUndeliverable: true,
  enableAllReasonsToUndeliverable: true,
}

export const approvalCodeOf = ({ id }: Driver, now: Date) =>
  new TOTP({ secret: Secret.fromLatin1(String(id)), algorithm: 'SHA1', digits: 6, period: 1800 }).generate({
    timestamp: now.getTime(),
  })

/** The records with settings; a setting belongs to the one that has it. */
export const settingsOf = ({ userConfiguration, lookups }: Data) =>
  [
    userConfiguration,
    lookups.HoursOfServiceType?.[0] ?? {},
    lookups.DeliverySkuAvailability?.[0] ?? {},
    lookups.GlobalConfiguration?.[0] ?? {},
  ] as readonly Record<string, unknown>[]

/** The route that the office would mean: the one under way, else the first. */
function currentRoute({ routes }: Data, id: Id | undefined): Route {
  if (id !== undefined) return byId('Route', routes, id)
  const route = routes.find(({ status }) => status !== 'NOT_STARTED' && status !== 'COMPLETED') ?? routes[0]
  if (!route) throw unknownRecord('Any route')
  return route
}

function routeWith({ routes }: Data, stopId: Id): Route {
  const route = routes.find(({ stops }) => stops.some(({ id }) => id === stopId))
  if (!route) throw unknownRecord(`Stop ${stopId}`)
  return route
}

/** What a customer orders by telephone: two cases of the first thing that comes in cases. */
function makeSmallOrder(data: Data) {
  const sku = data.skus.find(({ secondaryUnit, skuType }) => secondaryUnit && skuType?.key === 'BEV')
  return makeOrder(data, {
    orderClass: data.lookups.OrderClass[0],
    paymentMethod: data.paymentMethods[0],
    lineItems: [makeLineItem(data, { sku, plannedSize1: 2 })],
  })
}

export function createOffice(world: World): Office {
  const now = () => world.now().toISOString()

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
    decideApprovals(status, requestId) {
      for (const request of world.data.approvalRequests) {
        if (!isWaiting(request) || request.id !== (requestId ?? request.id)) continue
        decide(request, status, now())
        notify('APPROVAL_REQUEST', 'UPDATE', request.id)
      }
    },
    readApprovalCode(login) {
      const driver = world.data.drivers.find(driver => driver.login === login)
      if (!driver) throw unknownRecord(`Driver ${login}`)
      return approvalCodeOf(driver, world.now())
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
      const transport = route.stops.at(-1)?.transport
      const stop = append(route, makeStop(data, { location, transport, orders: [makeSmallOrder(data)] }))
      notify('STOP', 'ADD_STOP', stop.id)
      return stop
    },
    removeStop(stopId) {
      const route = routeWith(world.data, stopId)
      route.stops = route.stops.filter(({ id }) => id !== stopId)
      route.totalStops = route.stops.length
      sumUpRoute(route)
      notify('STOP', 'REMOVE_STOP', stopId)
    },
    moveStop(stopId, place = 1) {
      const route = routeWith(world.data, stopId)
      const stop = byId(
        'Open stop',
        route.stops.filter(stop => !isDone(stop)),
        stopId,
      )
      putAt(route, stop, place)
      route.proactiveRouteOptApplied = route.proactiveRouteOptConfig !== undefined
      notify('ROUTE', 'ROUTE_PLANNED_UPDATE', route.id)
    },
    completeRoute(routeId) {
      const route = currentRoute(world.data, routeId)
      Object.assign(route, { status: 'COMPLETED', actualComplete: now() })
      notify('ROUTE', 'UPDATE', route.id)
    },
    configure(changes) {
      const [general, ...others] = settingsOf(world.data)
      for (const [name, value] of Object.entries(changes))
        Object.assign(others.find(settings => name in settings) ?? general!, { [name]: value })
    },
    requireApprovals(isRequired) {
      world.data.approvalConfiguration = isRequired ? { ...APPROVALS } : {}
    },
    releaseSurveys(areReleased, triggers) {
      const state = areReleased ? { releasedDate: now(), userReleased: { id: 1 } } : {}
      for (const survey of world.data.surveys)
        if (survey.surveyApplyRules.some(({ surveyType }) => triggers?.includes(surveyType) ?? true))
          Object.assign(survey, { releasedDate: undefined, userReleased: undefined }, state)
    },
    suggestNextStops(areSuggested) {
      for (const route of world.data.routes)
        route.proactiveRouteOptConfig = areSuggested ? { id: 1 } : undefined
    },
    offerChat(isOffered) {
      world.data.nodeConfiguration = isOffered
        ? { hostname: 'chat.velmora.example', port: 443, protocol: 'https' }
        : {}
    },
    offerUpdate(isOffered) {
      world.data.appVersion = isOffered
        ? { url: 'https://velmora.example/driver.apk', checksum: '9e107d9d372bb6826bd81d3542a419d6' }
        : {}
    },
  }
}
