import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { type Simulator, startSimulator } from './index'
import type { Route, Stop } from './records'
import { type Client, createClient } from './testClient'

let simulator: Simulator
let client: Client
const MORNING = Date.parse('2024-05-31T12:50:00.000Z')
let time = MORNING
beforeAll(async () => {
  simulator = await startSimulator({ now: () => new Date(time) })
})
afterAll(() => simulator.close())
beforeEach(async () => {
  time = MORNING
  simulator.control.reset()
  client = createClient(simulator)
  await client.logIn()
})

const ARRIVAL = '2024-05-31T13:30:00.000Z'
const DEPARTURE = '2024-05-31T13:50:00.000Z'
const sizes = ['plannedSize1', 'actualSize1', 'plannedPickupSize2', 'actualPickupSize2']

/** The route as the app would load it. */
async function load(): Promise<Route> {
  const reply = await client.send('POST /ApplicationLoadDriver', {
    routeId: simulator.data.routes[0]?.id,
    routeFilters: ['key', 'status', 'totalStops', 'consignedSkus.id'],
    stopFilters: ['*', 'cancelCode.id', 'undeliverableCode.id', 'redeliveryStop.id', 'stopType.type'],
    locationsFilters: ['id', 'description', 'consignees.name'],
    ordersFilters: ['id', 'key', 'number', 'shortReasonCode.id', 'orderPayments.amount', 'orderInvoices.id'],
    lineItemsFilters: ['id', 'key', 'sku.key', 'shortReasonCode.id', ...sizes],
  })
  expect(reply.status).toBe(200)
  return (reply.data as { route: Route }).route
}

const send = async (path: string, body: object = {}) => {
  const [route] = simulator.data.routes
  const reply = await client.send(`POST /Route/${route?.id}/${path}`, body)
  expect(reply.status).toBe(200)
  return reply.data
}
const atStop = (stop: Stop, event: string, body: object) =>
  send(`Stop/${encodeURIComponent(stop.key)}/${event}`, body)

const linesOf = (stop: Stop | undefined) => stop?.orders.flatMap(order => order.lineItems) ?? []

test('a route begins soon and has what the screens need', async () => {
  const route = await load()
  expect(route).toMatchObject({ status: 'NOT_STARTED', totalStops: 16 })
  expect(route.stops.map(stop => stop.plannedSequenceNum)).toEqual(route.stops.map((_, index) => index + 1))
  expect(simulator.data.routes[0]).toMatchObject({
    date: '2024-05-31T00:00:00.000Z',
    plannedStart: '2024-05-31T13:00:00.000Z',
  })
  const places = route.stops.map(({ location }) => location?.id)
  expect(places.length - new Set(places).size).toBe(1)
})

test('each step of the route is taken once', async () => {
  await send('Start', { actualStart: ARRIVAL })
  expect(await load()).toMatchObject({ status: 'STARTED', actualStart: ARRIVAL })
  await send('DepartOrigin', { actualDeparture: ARRIVAL })
  const again = `POST /Route/${simulator.data.routes[0]?.id}/Start`
  expect((await client.send(again, { actualStart: ARRIVAL })).status).toBe(409)
  expect(await load()).toMatchObject({ status: 'DEPARTED_ORIGIN' })
})

test('a stop that was left without a word on quantities has got what was planned', async () => {
  const [, stop] = (await load()).stops
  await atStop(stop!, 'Arrive', { actualArrival: ARRIVAL })
  await atStop(stop!, 'Depart', { actualDeparture: DEPARTURE })
  const [, left] = (await load()).stops
  expect(left).toMatchObject({ actualArrival: ARRIVAL, actualDeparture: DEPARTURE, actualSequenceNum: 1 })
  for (const line of linesOf(left)) {
    expect(line.actualSize1).toBe(line.plannedSize1)
    expect(line.actualPickupSize2).toBe(line.plannedPickupSize2)
  }
})

test('quantities and reasons are kept, by key as well as by id', async () => {
  const [first, second] = linesOf((await load()).stops[0])
  await client.send('POST /LineItem/UpdateDeliveryDetailList', {
    lineItemList: [
      { key: first?.key, actualSize1: '3', shortReasonCode: { id: 4 }, sku: 1 },
      { id: second?.id, actualSize1: 0 },
    ],
  })
  const [order] = (await load()).stops[0]!.orders
  await client.send('POST /Order/UpdateDeliveryDetailList', {
    orders: [{ key: order?.key, orderPayments: [{ amount: 12.5 }] }],
  })
  const stop = (await load()).stops[0]
  expect(linesOf(stop).slice(0, 2)).toMatchObject([
    { actualSize1: 3, shortReasonCode: { id: 4 }, sku: first?.sku },
    { actualSize1: 0 },
  ])
  expect(stop?.orders[0]?.orderPayments).toEqual([{ amount: 12.5 }])
})

test('what was counted of a whole order is found in its line items, also after the departure', async () => {
  const [stop] = (await load()).stops
  const [order] = stop!.orders
  await client.send('POST /Order/UpdateDeliveryDetailList', {
    orders: [{ key: order?.key, actualSize1: 12 }],
  })
  await atStop(stop!, 'Arrive', { actualArrival: ARRIVAL })
  await atStop(stop!, 'Depart', { actualDeparture: DEPARTURE })
  const [left] = (await load()).stops[0]!.orders
  expect(left?.lineItems.map(({ actualSize1 }) => actualSize1)).toEqual([10, 2, 0])
})

const reason = { id: 7 }
test.each<[string, (stop: Stop) => Promise<unknown>, object]>([
  [
    'brought back',
    stop => atStop(stop, 'Return', { actualDeparture: DEPARTURE, undeliverableCode: reason }),
    { returned: true, undeliverableCode: reason },
  ],
  [
    'canceled',
    stop => send('Stop/Cancel', { stops: [{ key: stop.key }], cancelCode: reason, actualCancel: DEPARTURE }),
    { canceled: true, cancelCode: reason },
  ],
])('a stop that was %s has got nothing', async (_, end, expected) => {
  const [stop] = (await load()).stops
  await end(stop!)
  const [over] = (await load()).stops
  expect(over).toMatchObject({ actualDeparture: DEPARTURE, actualSequenceNum: 1, ...expected })
  expect(linesOf(over).every(line => line.actualSize1 === 0)).toBe(true)
})

test('a redelivery is a new stop for the same orders', async () => {
  const [stop] = (await load()).stops
  await atStop(stop!, 'Redelivery', { actualDeparture: DEPARTURE, undeliverableCode: reason, key: 'again' })
  const { stops, totalStops } = await load()
  expect(stops[0]).toMatchObject({ redelivered: true, redeliveryStop: reason, actualSequenceNum: 1 })
  const again = stops.at(-1)
  expect(again).toMatchObject({ key: 'again', plannedSequenceNum: 17, location: stop?.location })
  expect(again?.actualDeparture).toBeUndefined()
  expect(again?.orders.map(({ id }) => id)).toEqual(stop?.orders.map(({ id }) => id))
  expect(totalStops).toBe(17)
})

test('what the phone made is known by its key when it comes again', async () => {
  const [stop] = (await load()).stops
  const [location] = simulator.data.locations.slice(3)
  const newStop = { stop: { key: 'new', location: { id: location?.id } }, placement: 'LAST' }
  const [added, addedAgain] = [await send('AddStop', newStop), await send('AddStop', newStop)]
  expect(added).toMatchObject({ key: 'new', location: { description: location?.description } })
  expect(addedAgain).toEqual(added)

  const order = {
    stop: { key: stop?.key, route: { id: simulator.data.routes[0]?.id } },
    key: 'order',
    number: 'N1',
    lineItems: [{ key: 'line', sku: { id: simulator.data.skus[4]?.id }, plannedSize1: '2', totalPrice: 5 }],
  }
  await client.send('POST /Order', order)
  await client.send('POST /Order', order)
  const route = await load()
  expect(route.totalStops).toBe(17)
  const orders = route.stops[0]!.orders.filter(({ key }) => key === 'order')
  expect(orders).toMatchObject([{ number: 'N1', lineItems: [{ key: 'line', plannedSize1: 2 }] }])
})

test('a group ends for all its stops, though one was left by itself', async () => {
  const { stops } = await load()
  const group = [stops[3]!, stops[4]!, stops[5]!]
  const stopBulkArriveList = group.map(({ key }) => ({ key }))
  await send('Stop/BulkArrive/Prepare/1', { stopBulkArriveList })
  await atStop(group[1]!, 'Arrive', { actualArrival: ARRIVAL })
  await atStop(group[1]!, 'Depart', { actualDeparture: ARRIVAL })
  const end = { stopBulkArriveList, startBulkArrive: ARRIVAL, endBulkArrive: DEPARTURE }
  await send('Stop/BulkArrive/Finish/1', end)
  await send('Stop/BulkArrive/Finish/1', end)
  const after = (await load()).stops.slice(3, 6)
  expect(after.map(stop => stop.actualDeparture)).toEqual([DEPARTURE, ARRIVAL, DEPARTURE])
})

test('stops are visited together or in the order of the driver', async () => {
  const { stops } = await load()
  const keys = [stops[3]!, stops[4]!].map(({ key }) => ({ key }))
  await send('Stop/BulkArrive/Prepare/1', { stopBulkArriveList: keys })
  await send('Stop/BulkArrive/Finish/1', {
    stopBulkArriveList: keys,
    startBulkArrive: ARRIVAL,
    endBulkArrive: DEPARTURE,
  })
  await atStop(stops[9]!, 'InformNextStop', { suggestionConfirmed: 'ACCEPTED' })
  const after = (await load()).stops
  expect([after[3], after[4]]).toMatchObject([
    { bulkArriveGroup: 1, actualSequenceNum: 1, actualDeparture: DEPARTURE },
    { bulkArriveGroup: 1, actualSequenceNum: 2, actualDeparture: DEPARTURE },
  ])
  const pending = after.filter(({ actualDeparture }) => !actualDeparture)
  pending.sort((a, b) => a.plannedSequenceNum - b.plannedSequenceNum)
  expect(pending[0]?.key).toBe(stops[9]?.key)
})

test('a signature comes with its picture', async () => {
  const [stop] = (await load()).stops
  const form = new FormData()
  const details = JSON.stringify({ stop: { key: stop?.key }, name: 'Ana-María Rey', rating: 3 })
  form.append('signature', new Blob([details], { type: 'application/json' }))
  form.append('file', new Blob(['picture'], { type: 'image/png' }), 'signature.png')
  await client.send(`POST /Route/${simulator.data.routes[0]?.id}/Stop/Signature`, form)
  expect(simulator.data.routes[0]?.stops[0]?.signature).toEqual({
    name: 'Ana-María Rey',
    rating: 3,
    file: { name: 'signature.png', type: 'image/png', content: `data:image/png;base64,${btoa('picture')}` },
  })
})

test('the last event is the driver’s status, and comes once', async () => {
  const [driver] = simulator.data.drivers
  const event = { eventType: 'ON_DUTY', eventTime: ARRIVAL }
  const duty = { driver: { id: driver?.id }, events: [event] }
  await client.send('POST /HOS/StartDuty', duty)
  await client.send('POST /HOS/StartDuty', duty)
  await client.send(`POST /HOS/StartLunch/${driver?.id}`, { eventType: 'LUNCH_START', eventTime: DEPARTURE })
  const status = await client.send(`GET /HOS/Status/ByDriver/${driver?.id}`)
  expect(status.data).toMatchObject({ events: [{ eventType: 'LUNCH_START', eventTime: DEPARTURE }] })
  const day = { beginDate: ARRIVAL, endDate: DEPARTURE }
  const summary = await client.send(`POST /HOS/retrieveHOSByDriver/${driver?.id}`, day)
  expect(summary.data).toMatchObject([{ events: [event, { eventType: 'LUNCH_START' }] }])
})

test('the office changes the route, decides and tells the phones', async () => {
  const device = await client.send('POST /MobileDevice/Register', { uniqueDeviceId: 'phone' })
  const { id } = (device.data as { mobileDevice: { id: number } }).mobileDevice
  await client.send(`POST /MobileDevice/${id}/UpdatePushKey?module=MERCHANDISER`, { pushKey: 'key' })
  const messages = async (sequence: number) =>
    (await client.send(`GET /NotificationMessage/Retrieve/ByPushKey/key/FromSequence/${sequence}`)).data

  const request = await client.send('POST /ManagersApprovalRequest', {
    action: 'CANCEL_ONE_STOP',
    status: 'PENDING',
  })
  simulator.control.decideApprovals('APPROVED')
  const { id: requestId } = request.data as { id: number }
  const query = { criteriaChain: [{ and: [{ attr: 'id', eq: requestId }] }] }
  expect((await client.send('POST /ManagersApprovalRequest/restrictions', query)).data).toMatchObject([
    { status: 'APPROVED' },
  ])

  const [stop] = (await load()).stops
  simulator.control.removeStop(stop!.id)
  expect((await load()).stops.map(({ id }) => id)).not.toContain(stop?.id)
  expect(await messages(0)).toMatchObject([
    { sequence: 1, type: 'APPROVAL_REQUEST', content: JSON.stringify({ body: { id: requestId } }) },
    { sequence: 2, type: 'STOP', action: 'REMOVE_STOP', content: JSON.stringify({ body: { id: stop?.id } }) },
  ])

  // The phone has heard of more than this server remembers.
  expect(await messages(40)).toEqual([])
  expect(simulator.control.notify('ROUTE', 'UPDATE', 1)).toMatchObject([{ sequence: 41 }])
})

test('a manager takes time, which is not counted, and decides each request once', async () => {
  const [first, second] = (await load()).stops
  const ask = (stop?: Stop) =>
    client.send('POST /ManagersApprovalRequest', {
      action: 'CANCEL_ONE_STOP',
      status: 'PENDING',
      stop: { id: stop?.id },
    })
  const idOf = ({ data }: { data: unknown }) => (data as { id: number }).id
  const [one, two] = [idOf(await ask(first)), idOf(await ask(second))]
  const look = async (eq: number) =>
    (await client.send('POST /ManagersApprovalRequest/restrictions', { criteriaChain: [{ attr: 'id', eq }] }))
      .data
  time += 20_000
  expect(await look(one)).toMatchObject([{ status: 'PENDING', timePassed: 20_000 }])
  simulator.control.decideApprovals('PAUSED', one)
  time += 60_000
  expect(await look(one)).toMatchObject([{ status: 'PAUSED', timePassed: 20_000 }])
  simulator.control.decideApprovals('APPROVED', one)
  expect([await look(one), await look(two)]).toMatchObject([
    [{ status: 'APPROVED' }],
    [{ status: 'PENDING' }],
  ])
  expect([(await ask(first)).status, (await ask(second)).status]).toEqual([409, 200])
})

test('the office puts a stop first', async () => {
  const { stops } = await load()
  simulator.control.moveStop(stops[6]!.id)
  const order = (await load()).stops.toSorted((a, b) => a.plannedSequenceNum - b.plannedSequenceNum)
  expect(order.slice(0, 3).map(({ key }) => key)).toEqual(
    [stops[6], stops[0], stops[1]].map(stop => stop?.key),
  )
})

test('surveys reach the drivers once they are released', async () => {
  const released = { criteriaChain: [{ and: [{ attr: 'releasedDate', isNull: false }] }] }
  const surveys = async () => (await client.send('POST /Survey/restrictions', released)).data
  expect(await surveys()).toEqual([])
  simulator.control.releaseSurveys(true, ['ARRIVE_STOP', 'DEPART_STOP'])
  expect(await surveys()).toMatchObject([{ title: 'Shelf check' }, { title: 'Access' }])
})

test('a huge day is the same each time', async () => {
  const huge = await startSimulator({ seed: 300 })
  const { stops } = huge.data.routes[0]!
  const orders = stops.flatMap(stop => stop.orders)
  expect([stops.length, orders.length, orders.flatMap(order => order.lineItems).length]).toEqual([
    300, 1500, 10_000,
  ])
  const before = JSON.stringify(stops.map(({ orders }) => orders))
  huge.control.reset()
  expect(JSON.stringify(huge.data.routes[0]?.stops.map(({ orders }) => orders))).toBe(before)
  await huge.close()
})
