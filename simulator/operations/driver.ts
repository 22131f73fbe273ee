import { ask, byId, get, type Operations, patch, post, type ServerCall } from '../operation'
import type { Data, Id, Ref, Time, Udf } from '../records'

interface Event {
  eventType: string
  eventTime: Time
}

/** The same event at the same time is one that comes a second time. */
function addEvent(data: Data, driver: Ref, { eventType, eventTime }: Event) {
  const isKnown = data.hosEvents.some(
    event => event.driver.id === driver.id && event.eventType === eventType && event.eventTime === eventTime,
  )
  if (!isKnown)
    data.hosEvents.push({ id: data.nextId('hosEvent'), driver: { id: driver.id }, eventType, eventTime })
}

const eventsOf = ({ hosEvents }: Data, driverId: unknown) =>
  hosEvents
    .filter(({ driver }) => driver.id === Number(driverId))
    .sort((a, b) => Date.parse(b.eventTime) - Date.parse(a.eventTime))

const hosEvent = (path: string) =>
  post<Event>(
    `/HOS/${path}/:driverId`,
    ({ data, params, body }) => addEvent(data, { id: Number(params.driverId) }, body),
    ['eventType', 'eventTime'],
  )

const isWithin = (time: Time, from: Time, to: Time) =>
  Date.parse(time) >= Date.parse(from) && Date.parse(time) <= Date.parse(to)

function updateDriver({ data, body }: ServerCall<{ id: Id; udfs: Udf[] }>) {
  const driver = byId('Driver', data.drivers, body.id)
  const changed = new Set(body.udfs.map(({ key }) => key))
  driver.udfs = [...driver.udfs.filter(({ key }) => !changed.has(key)), ...body.udfs]
}

const HOS_EVENTS = ['Lunch', 'Break', 'Driving', 'Wait'].flatMap(kind => [`Start${kind}`, `End${kind}`])

export const driverOperations = {
  fetchDriverStatus: get('/HOS/Status/ByDriver/:driverId', ({ data, params }) => ({
    events: eventsOf(data, params.driverId).slice(0, 1),
  })),
  fetchHosSummary: ask<{ beginDate: Time; endDate: Time }>(
    '/HOS/retrieveHOSByDriver/:driverId',
    ({ data, params, body }) => [
      {
        events: eventsOf(data, params.driverId)
          .filter(({ eventTime }) => isWithin(eventTime, body.beginDate, body.endDate))
          .reverse(),
      },
    ],
    ['beginDate', 'endDate'],
  ),
  fetchMileageReport: ask<{ from: Time; to: Time }>(
    '/Mileage/Calculate',
    ({ data, body }) =>
      data.mileage.filter(({ departureTime }) => isWithin(departureTime, body.from, body.to)),
    ['from', 'to'],
  ),
  startDuty: post<{ driver: Ref; events: readonly Event[] }>(
    '/HOS/StartDuty',
    ({ data, body }) => {
      for (const event of body.events) addEvent(data, body.driver, event)
    },
    ['driver', 'events'],
  ),
  endDuty: hosEvent('EndDuty'),
  sendHosEvent: HOS_EVENTS.map(hosEvent),
  sendGeolocation: post('/HOS/GeoLocation/:driverId', () => {}),
  updateDriverSequence: patch('/Driver', updateDriver, ['id', 'udfs']),
} satisfies Operations
