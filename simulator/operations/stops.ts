/*
 * Carries out what a driver does at the stops of a route: arriving, departing, bringing goods
 * back, cancelling, signing, adding stops and changing their order. Most events go through one
 * wrapper that finds the stop and route from the path and hands both to a small handler. Ways of
 * ending a stop meet in one function that checks it is still open, gives it its place in the
 * actual order and records the outcome. New stops go to the end of the plan, after which the
 * route's totals are recounted. Two numberings run side by side: the planned order, which may
 * change, and the actual order, which is given out as stops are dealt with.
 */
import { later, makeStop } from '../factory'
import { conflict } from '../failures'
import {
  byId,
  type Operations,
  post,
  projected,
  referred,
  routeOf,
  type ServerCall,
  stopByKey,
  stopOf,
} from '../operation'
import type { Ref, Route, Signature, Stop, StoredFile, Time } from '../records'
import { fillFromPlan, setRecorded, sumUpRoute, sumUpStop } from '../sizes'
import { makeSentOrder, type SentOrder } from './orders'

/**
 * Stops without an actual number count as 0, so numbers 1, 2 and none give 3, and a route without
 * any gives 1.
 */
const nextNumber = ({ stops }: Route) =>
  1 + Math.max(0, ...stops.map(({ actualSequenceNum = 0 }) => actualSequenceNum))

/** The server knows a stop that is over, so it refuses to hear of it again. */
function checkOpen(route: Route, stop: Stop) {
  // Either condition is enough: a completed route closes all its stops, whereas on an open route
  // it is the departure time that closes a stop.
  if (route.status === 'COMPLETED') throw conflict(`Route ${route.key} is completed`)
  if (stop.actualDeparture) throw conflict(`Stop ${stop.key} is finished`)
}

function finish(route: Route, stop: Stop, how: Partial<Stop>) {
  // Must come before the writes, so that a refused call leaves the stop untouched.
  checkOpen(route, stop)
  // Keeps a number that was given earlier, as in the preparation of a bulk arrival; otherwise the
  // stop takes the next one.
  stop.actualSequenceNum ??= nextNumber(route)
  Object.assign(stop, how)
}

/**
 * Builds the operation for an event at one stop. Handlers get the stop and body first because many
 * need no more; the route and the full call follow for those that do.
 */
const atStop = <Body = unknown>(
  event: string,
  handle: (stop: Stop, body: Body, route: Route, call: ServerCall<Body>) => void,
  required: readonly (keyof Body & string)[] = [],
) =>
  post<Body>(
    `/Route/:routeId/Stop/:stopKey/${event}`,
    call => handle(stopOf(call), call.body, routeOf(call), call),
    required,
  )

const arrive = atStop<{ actualArrival: Time }>(
  'Arrive',
  (stop, { actualArrival }, route) => {
    checkOpen(route, stop)
    // Arrival alone gives no actual number, so a stop the driver is standing at still counts among
    // the open ones in putAt.
    if (stop.actualArrival) throw conflict(`The driver is at stop ${stop.key} already`)
    stop.actualArrival = actualArrival
  },
  ['actualArrival'],
)

const depart = atStop<{ actualDeparture: Time }>(
  'Depart',
  (stop, { actualDeparture }, route) => {
    finish(route, stop, { actualDeparture })
    // Runs only once finish has accepted the departure.
    fillFromPlan(stop)
  },
  ['actualDeparture'],
)

interface Undelivered {
  actualDeparture: Time
  undeliverableCode: Ref
}

const bringBack = atStop<Undelivered>(
  'Return',
  (stop, { actualDeparture, undeliverableCode }, route) => {
    finish(route, stop, { actualDeparture, undeliverableCode, returned: true })
    // Zero says that nothing was handed over; redeliver leaves the amounts undefined instead, as
    // its orders are still to be dealt with.
    setRecorded(stop, 0)
  },
  ['actualDeparture', 'undeliverableCode'],
)

/** The new stop is for the same orders; both name them. */
const redeliver = atStop<Undelivered & { key: string; suggestedTimeWindowOpen?: string }>(
  'Redelivery',
  (stop, body, route, { data }) => {
    const { actualDeparture, undeliverableCode: redeliveryStop, key, suggestedTimeWindowOpen } = body
    // The code that bringBack keeps as undeliverableCode is stored as redeliveryStop here.
    finish(route, stop, { actualDeparture, redeliveryStop, redelivered: true })
    setRecorded(stop, undefined)
    const { location, stopType, transport, orders, instructions } = stop
    const again = makeStop(data, {
      key,
      location,
      stopType,
      transport,
      orders,
      instructions,
      suggestedTimeWindowOpen,
    })
    // The old stop is finished by now, and append puts the new one behind every planned stop.
    append(route, again)
  },
  ['actualDeparture', 'undeliverableCode', 'key'],
)

/** A stop of its own at the end of the day's plan. */
export function append(route: Route, stop: Stop): Stop {
  // Finds the stop with the highest planned number, since the array need not be in planned order.
  // An empty route gives undefined.
  const last = route.stops.reduce<Stop | undefined>(
    (latest, other) => (latest && latest.plannedSequenceNum > other.plannedSequenceNum ? latest : other),
    undefined,
  )
  // With planned numbers 3 and 7 the new stop gets 8; on an empty route it gets 1.
  stop.plannedSequenceNum = (last?.plannedSequenceNum ?? 0) + 1
  // Times can only follow from a planned departure. Without one, the stop keeps those it came
  // with.
  if (last?.plannedDeparture) {
    stop.plannedArrival = stop.projectedArrival = later(last.plannedDeparture, 15)
    stop.plannedDeparture = stop.projectedDeparture = later(last.plannedDeparture, 30)
  }
  route.stops.push(stop)
  route.totalStops = route.stops.length
  // Needs the stop in the list already, so it comes after the push.
  sumUpRoute(route)
  return stop
}

interface NewStop {
  stop: {
    key: string
    stopType?: Partial<Ref>
    location?: Partial<Ref>
    transport?: Partial<Ref>
    orders?: readonly SentOrder[]
    actualArrival?: Time
    actualDeparture?: Time
    suggestedTimeWindowOpen?: string
  }
}

/** The phone's key tells a stop that comes a second time. */
function addStop(call: ServerCall<NewStop>): Stop {
  const { data, body } = call
  const route = routeOf(call)
  const { key, actualArrival, actualDeparture, suggestedTimeWindowOpen, ...sent } = body.stop
  const known = route.stops.find(stop => stop.key === key)
  // Returned before any stop or order is made, so a repeated call leaves the numbering and totals
  // alone.
  if (known) return known
  // A type that is not found falls back to the first in the lookup, and transport is sought among
  // those the route's stops already use. A stop sent with a departure is finished on arrival here,
  // so it takes its actual number at once.
  const stop = makeStop(data, {
    key,
    stopType: referred(data.lookups.StopType, sent.stopType) ?? data.lookups.StopType[0]!,
    location: sent.location && byId('Location', data.locations, sent.location.id),
    transport: referred(
      route.stops.flatMap(({ transport }) => transport ?? []),
      sent.transport,
    ),
    orders: sent.orders?.map(order => makeSentOrder(data, order)),
    actualArrival,
    actualDeparture,
    actualSequenceNum: actualDeparture ? nextNumber(route) : undefined,
    suggestedTimeWindowOpen,
  })
  return append(route, stop)
}

/** The orders move on to the clone. */
function cloneStop(call: ServerCall<{ key: string; suggestedTimeWindowOpen?: string }>) {
  const { data, params, body } = call
  const route = routeOf(call)
  const original = stopByKey(route, params.stopKey)
  const known = route.stops.find(stop => stop.key === body.key)
  // Has to come before the original is changed: on a repeat its orders have already moved, and a
  // second clone would get none.
  if (known) return projected(call, known)
  setRecorded(original, undefined)
  // Payments belong to the visit that is being given up, so they are dropped before the orders
  // move. After the original's list is replaced below, this loop would find nothing.
  for (const order of original.orders) order.orderPayments = []
  const { location, stopType, transport, orders, stopDocuments, instructions } = original
  const clone = makeStop(data, {
    ...body,
    location,
    stopType,
    transport,
    orders,
    stopDocuments,
    instructions,
  })
  // A fresh array rather than an emptied one, because the old array was passed to the clone.
  original.orders = []
  // Recounts the original now that it has no orders; append does the same for the route.
  sumUpStop(original)
  return projected(call, append(route, clone))
}

type Keys = readonly ({ key: string } | string)[]

/**
 * Accepts plain keys and objects with a key, even mixed in one list.
 */
const stopsOf = (route: Route, keys: Keys) =>
  keys.map(stop => stopByKey(route, typeof stop === 'string' ? stop : stop.key))

/** Some may be finished meanwhile; only when all are, there is nothing left to cancel. */
function cancelStops(call: ServerCall<{ stops: Keys; cancelCode: Ref; actualCancel: Time }>) {
  const route = routeOf(call)
  const { stops, cancelCode, actualCancel } = call.body
  const open = stopsOf(route, stops).filter(stop => !stop.actualDeparture)
  // An empty list of keys ends here too. If one of three named stops has departed, the other two
  // are cancelled and the call succeeds.
  if (open.length === 0) throw conflict('All these stops are finished')
  for (const stop of open) {
    // The time of cancelling becomes the departure, which closes the stop. Numbers are given one
    // by one: with 4 as the highest so far, two stops without a number get 5 and 6.
    finish(route, stop, { cancelCode, canceled: true, actualDeparture: actualCancel })
    setRecorded(stop, 0)
  }
}

interface BulkArrival {
  stopBulkArriveList: Keys
  startBulkArrive?: Time
  endBulkArrive?: Time
}

/** Comes for all stops of the group, also for those that were left by themselves: they stay as they are. */
const bulkArrival = (
  phase: string,
  handle: (stop: Stop, route: Route, call: ServerCall<BulkArrival>) => void,
) =>
  post<BulkArrival>(
    `/Route/:routeId/Stop/BulkArrive/${phase}/:group`,
    call => {
      const route = routeOf(call)
      // Stops left individually are dropped before the handler sees them, so they raise no
      // conflict.
      const open = stopsOf(route, call.body.stopBulkArriveList).filter(stop => !stop.actualDeparture)
      for (const stop of open) handle(stop, route, call)
    },
    ['stopBulkArriveList'],
  )

/** The driver's own order of the stops. */
function resequence(call: ServerCall<readonly { stopKey: string; plannedSequenceNum: number }[]>) {
  const route = routeOf(call)
  // Stops that are not mentioned keep their numbers.
  for (const { stopKey, plannedSequenceNum } of call.body)
    stopByKey(route, stopKey).plannedSequenceNum = plannedSequenceNum
}

/**
 * Goes by the actual number, not the departure. A stop prepared for a bulk arrival therefore
 * counts as done here, although checkOpen still takes it for open.
 */
export const isDone = (stop: Stop) => stop.actualSequenceNum !== undefined

/** The chosen stop comes at this place among the open ones; the others keep their order around it. */
export function putAt(route: Route, chosen: Stop, place: number) {
  // The filter makes a new array, so sorting it does not disturb the order of route.stops.
  const open = route.stops
    .filter(stop => !isDone(stop) && stop !== chosen)
    .sort((a, b) => a.plannedSequenceNum - b.plannedSequenceNum)
  const done = route.stops.filter(isDone).length
  // Numbering starts behind the done stops, whose own planned numbers stay as they are. With two
  // done and A, B, C open, putting C at place 1 gives C 3, A 4 and B 5.
  for (const [index, stop] of open.toSpliced(place - 1, 0, chosen).entries())
    stop.plannedSequenceNum = done + index + 1
}

interface SentSignature {
  signature: Omit<Signature, 'file'> & { stop: { key: string } }
  file: StoredFile
}

function sign(call: ServerCall<SentSignature>) {
  // The key only serves to find the stop and is left out of what is stored. A later signature
  // replaces an earlier one.
  const { stop, ...signature } = call.body.signature
  stopByKey(routeOf(call), stop.key).signature = { ...signature, file: call.body.file }
}

const notePosition = (stop: Stop, position: object) => {
  // Positions pile up in the order they arrive, each as a copy of the body.
  stop.positions.push({ ...position })
}

function addConsignee({ data, body }: ServerCall<{ location: Ref; name: string; jobTitle?: string }>) {
  const { consignees } = byId('Location', data.locations, body.location.id)
  // The name identifies a consignee within a location, so a known name changes nothing, not even
  // the job title.
  if (consignees.some(({ name }) => name === body.name)) return
  consignees.push({ id: data.nextId('consignee'), name: body.name, jobTitle: body.jobTitle })
}

const newStop = ['stop'] as const

export const stopOperations = {
  sendStopSignature: post('/Route/:routeId/Stop/Signature', sign, ['signature', 'file']),
  sendStopSignatureGeolocation: post<{ stop: { key: string } }>(
    '/Route/:routeId/Stop/Signature/GeoLocation',
    call => notePosition(stopByKey(routeOf(call), call.body.stop.key), call.body),
    ['stop'],
  ),
  cancelStop: post('/Route/:routeId/Stop/Cancel', cancelStops, ['stops', 'cancelCode', 'actualCancel']),
  prepareBulkArrive: bulkArrival('Prepare', (stop, route, { params }) => {
    checkOpen(route, stop)
    stop.bulkArriveGroup = Number(params.group)
    // Reserves the place in the actual order; finish later keeps it because it only fills a
    // missing number.
    stop.actualSequenceNum ??= nextNumber(route)
  }),
  cancelBulkArrive: bulkArrival('Cancel', stop => {
    stop.bulkArriveGroup = undefined
    // Gives the reserved number back, which makes the stop open again for putAt and nextNumber.
    stop.actualSequenceNum = undefined
  }),
  finishBulkArrive: bulkArrival('Finish', (stop, route, { body }) => {
    finish(route, stop, { actualArrival: body.startBulkArrive, actualDeparture: body.endBulkArrive })
    fillFromPlan(stop)
  }),
  arriveStop: arrive,
  startService: atStop<{ actualService: Time }>(
    'StartService',
    (stop, { actualService }) => {
      stop.actualService = actualService
    },
    ['actualService'],
  ),
  departStop: depart,
  departStopOnBulkArrive: depart,
  undeliverStop: bringBack,
  redeliverStop: redeliver,
  sendReasonToNotSignStop: atStop<{ signatureReasonCode: Ref }>(
    'NoSignature',
    (stop, { signatureReasonCode }) => {
      stop.signatureReasonCode = signatureReasonCode
    },
    ['signatureReasonCode'],
  ),
  sendConsignee: post('/LocationConsignee', addConsignee, ['location', 'name']),
  sendStopGeolocation: atStop('GeoLocation', notePosition),
  sendStopServiceGeolocation: atStop('GeoLocationStartService', notePosition),
  sendStopDepartureGeolocation: atStop('GeoLocationDeparture', notePosition),
  informNextStop: atStop('InformNextStop', (stop, _, route) => putAt(route, stop, 1)),
  sendStopsToReorder: post('/Route/:routeId/ResequenceStops', resequence),
  addSelfBillingStop: post('/Route/:routeId/AddStop', addStop, newStop, {
    // The same path and handler as addStop; a stop that brings its own orders is what marks this
    // one. The optional access copes with a body that has no stop.
    appliesTo: ({ body }) => body.stop?.orders !== undefined,
  }),
  addStop: post('/Route/:routeId/AddStop', addStop, newStop),
  cloneStop: post('/Stop/:stopKey/Route/:routeId/Clone', cloneStop, ['key']),
} satisfies Operations
