import { expect, test } from 'vitest'
import type { ApiCallName, ArgsOf } from '../callServer'
import { type Reply, read, SERVER, testServer } from '../testServer'

/** The one request of a call. */
const sent =
  <Name extends ApiCallName>(name: Name, args: ArgsOf<Name>) =>
  async () => {
    const { requests, call } = testServer()
    await call(name, args)
    expect(requests).toHaveLength(1)
    const text = await requests[0]?.text()
    return { ...read(requests[0]), body: text ? JSON.parse(text) : undefined }
  }

const NOW = '2024-05-31T08:30:00.000Z'
const position = { routeId: 7, latitude: 1, longitude: 2, accuracy: 3, provider: 'GPS' }
const event = { driverId: 5, eventTime: NOW }
const order = {
  id: 10001,
  key: 'K',
  number: 'N',
  lineItems: [
    { id: 10002, key: 'L', sku: { id: 4 } },
    { id: 8, sku: { id: 4 } },
  ],
}
const items = [{ id: 7, key: 'K1', actualSize1: 2 }, { id: 8 }]

test.each<
  [string, () => Promise<{ line: string; criteria?: unknown; body?: unknown }>, string, unknown, unknown?]
>([
  [
    'a path that other apps had a hand in',
    sent('arriveStop', { routeId: 7, stopKeys: ['A/1?#'], actualArrival: NOW }),
    'POST /Route/7/Stop/A%2F1%3F%23/Arrive?consumer=MERCHANDISER',
    { actualArrival: NOW },
  ],
  [
    'a query of its own behind the consumer',
    sent('bindModule', { mobileDeviceId: 3, version: '7.1', module: 'M' }),
    'POST /MobileDevice/3/BindModule?consumer=MERCHANDISER&returnEntity=true',
    { module: { key: 'M' }, appVersion: '7.1' },
  ],
  [
    'a user name in the query',
    sent('fetchPasswordHints', { username: 'ann & co' }),
    'GET /PasswordPolicy/ByLogin?consumer=MERCHANDISER&login=ann%20%26%20co',
    undefined,
  ],
  [
    'a removal',
    sent('unassignHelper', { helperAssignmentId: 9 }),
    'DELETE /RouteHelper/9?consumer=MERCHANDISER',
    undefined,
  ],
  [
    'an entity with a page size',
    sent('fetchLocationType', {}),
    'POST /LocationType/restrictions?consumer=MERCHANDISER',
    { criteriaChain: [{ and: [] }] },
    { filters: ['id', 'description', 'key', 'enabled'], firstResult: 0, maxResults: 51 },
  ],
  [
    'a list by filter',
    sent('fetchReasonCodeList', { reasonType: 'CancelCode' }),
    'POST /CancelCode/filter?consumer=MERCHANDISER',
    { enabled: true },
  ],
  [
    'the first texts of a language',
    sent('fetchI18nData', { i18nNativeResources: { TITLE: 'native.title' } }),
    'POST /I18NResource/restrictions?consumer=MERCHANDISER',
    {
      criteriaChain: [
        {
          and: [
            { attr: 'key', in: ['driver.leave', 'driver.sign', 'native.title'] },
            { attr: 'updatedAt', gt: '1971-01-01T00:00:00.000Z' },
            { attr: 'i18nlocale.language', eq: 'en' },
            { attr: 'module.key', in: ['VelmoraDriver', 'VelmoraDriverGeneric', 'VelmoraLoader'] },
          ],
        },
      ],
      sort: [
        { attr: 'i18nlocale.language', type: 'ASC' },
        { attr: 'key', type: 'ASC' },
      ],
    },
    { filters: ['key', 'value', 'updatedAt', 'i18nlocale.language', 'i18nlocale.description'] },
  ],
  [
    'helpers by name',
    sent('fetchHelpers', { query: 'jo', driversAndHelpersId: [1, 2] }),
    'POST /Driver/restrictions?consumer=MERCHANDISER',
    {
      criteriaChain: [
        {
          and: [
            { attr: 'driverType', eq: 'HELPER' },
            { attr: 'id', neq: 1 },
            { attr: 'id', neq: 2 },
            {
              or: [
                { attr: 'login', eq: 'jo', matchMode: 'ANYWHERE' },
                { attr: 'name', eq: 'jo', matchMode: 'ANYWHERE' },
              ],
            },
          ],
        },
      ],
    },
    expect.objectContaining({ maxResults: 4 }),
  ],
  [
    'routes of a driver or an equipment',
    sent('fetchRouteViewsByDriverOrEquipment', { login: 'ann', equipmentId: 3 }),
    'POST /RouteView/restrictions?consumer=MERCHANDISER',
    {
      sort: [
        { attr: 'route.date', type: 'DESC' },
        { attr: 'route.key', type: 'ASC' },
      ],
      criteriaChain: [
        {
          and: [
            { attr: 'route.status', eq: 'NOT_STARTED' },
            {
              or: [
                { attr: 'route.driverAssignments.driver.login', eq: 'ann' },
                { attr: 'route.equipmentAssignments.equipment.id', eq: 3 },
              ],
            },
          ],
        },
      ],
    },
    expect.objectContaining({ maxResults: 51 }),
  ],
  [
    'an hours-of-service event',
    sent('sendHosEvent', { ...event, hosType: 'LUNCH_END' }),
    'POST /HOS/EndLunch/5?consumer=MERCHANDISER',
    { eventTime: NOW, eventType: 'LUNCH_END' },
  ],
  [
    'a duty without a type of hours',
    sent('startDuty', { ...event, hosType: 'ON_DUTY' }),
    'POST /HOS/StartDuty?consumer=MERCHANDISER',
    { driver: { id: 5 }, events: [{ eventTime: NOW, eventType: 'ON_DUTY' }] },
  ],
  [
    'stops that are canceled together',
    sent('cancelStop', {
      routeId: 7,
      stopsKeys: [{ key: 'A' }, { key: 'B' }],
      cancelId: 2,
      actualCancelTime: NOW,
    }),
    'POST /Route/7/Stop/Cancel?consumer=MERCHANDISER',
    { stops: [{ key: 'A' }, { key: 'B' }], cancelCode: { id: 2 }, actualCancel: NOW },
  ],
  [
    'the position of a service',
    sent('sendStopServiceGeolocation', { ...position, stopKeys: 'A' }),
    'POST /Route/7/Stop/A/GeoLocationStartService?consumer=MERCHANDISER',
    {
      serviceAccuracyMeters: 3,
      serviceLatitude: 1,
      serviceLongitude: 2,
      serviceMobileGPSProvider: 'GPS',
    },
  ],
  [
    'a new sequence from a table of stops',
    sent('sendStopsToReorder', { routeId: 7, stops: { 3: { key: 'A', plannedSequenceNum: 2 } } }),
    'POST /Route/7/ResequenceStops?consumer=MERCHANDISER',
    [{ stopKey: 'A', plannedSequenceNum: 2 }],
  ],
  [
    'a delay of the whole route',
    sent('sendRouteDelay', { routeId: 7, delayReasonId: 1, delayMinutes: 20, delayType: 'ROUTE_START' }),
    'POST /RouteDelay?consumer=MERCHANDISER',
    { route: { id: 7 }, delayReason: { id: 1 }, delayMinutes: 20, delayType: 'ROUTE_START' },
  ],
  [
    'the arrival without mobile documents',
    sent('arriveDestination', { routeId: 7, actualArrival: NOW, stocks: [] }),
    'POST /Route/7/ArriveDestination?consumer=MERCHANDISER',
    { actualArrival: NOW },
  ],
  [
    'an order by key, without the ids that the phone invented',
    sent('addOrder', { routeId: 7, stopId: 1, stopKey: 'S', order, orderWithKeyEnabled: true }),
    'POST /Order?consumer=MERCHANDISER',
    {
      stop: { key: 'S', route: { id: 7 } },
      key: 'K',
      number: 'N',
      lineItems: [
        { key: 'L', sku: { id: 4 } },
        { id: 8, sku: { id: 4 } },
      ],
    },
  ],
  [
    'an order for an older server',
    sent('addOrder', { routeId: 7, stopId: 1, stopKey: 'S', order }),
    'POST /Order?consumer=MERCHANDISER',
    { stop: { id: 1 }, ...order },
  ],
  [
    'line items by key',
    sent('sendLineItemList', { lineItemList: items, orderWithKeyEnabled: true }),
    'POST /LineItem/UpdateDeliveryDetailList?consumer=MERCHANDISER',
    { lineItemList: [{ key: 'K1', actualSize1: 2 }, { id: 8 }] },
  ],
  [
    'line items by id',
    sent('sendLineItemList', { lineItemList: items }),
    'POST /LineItem/UpdateDeliveryDetailList?consumer=MERCHANDISER',
    { lineItemList: [{ id: 7, actualSize1: 2 }, { id: 8 }] },
  ],
  [
    'conversions without loans',
    sent('fetchSkuSizeConversions', { skuIds: [1, 2], skuChildIds: [] }),
    'POST /SkuSizeConversion/restrictions?consumer=MERCHANDISER',
    {
      criteriaChain: [
        {
          or: [
            { attr: 'sku.id', in: [1, 2] },
            { attr: 'skuChild.id', in: [1, 2] },
          ],
        },
      ],
    },
    expect.anything(),
  ],
  [
    'an invoice that the driver kept back',
    sent('deliverOrderInvoice', { orderInvoiceId: 6, delivered: false }),
    'PATCH /OrderInvoice?consumer=MERCHANDISER',
    { id: 6, delivered: false },
  ],
  [
    'messages after a push',
    sent('retrieveNotificationFromSequence', { pushKey: 'p:1/x', sequence: 4, module: 'M' }),
    'GET /NotificationMessage/Retrieve/ByPushKey/p%3A1%2Fx/FromSequence/4/ModuleKey/M?consumer=MERCHANDISER',
    undefined,
  ],
])('%s', async (_, request, line, body, criteria) => {
  expect(await request()).toEqual({ line, body, ...(criteria !== undefined && { criteria }) })
})

const run =
  <Name extends ApiCallName>(name: Name, args: ArgsOf<Name>) =>
  async (...replies: readonly Reply[]) => {
    const { requests, call } = testServer(...replies)
    const answer = await call(name, args)
    return { answer, requests }
  }

test.each<[string, ReturnType<typeof run>, unknown, unknown]>([
  [
    'the driver',
    run('fetchDriver', { username: 'ann' }),
    [{ id: 1, udfs: [{ id: 7, key: 'DRIVERSEQ' }] }],
    { data: { id: 1, udfs: { 7: { id: 7, key: 'DRIVERSEQ' } } } },
  ],
  [
    'a user who is no driver',
    run('fetchDriver', { username: 'ann' }),
    [],
    { error: { message: 'User is not a driver', notDriver: true } },
  ],
  [
    'a driver without an id',
    run('fetchDriver', { username: 'ann' }),
    [{ id: true, login: 'ann' }],
    { error: { message: 'The driver has no id' } },
  ],
  [
    'what the driver is billed, without its stop',
    run('addSelfBillingStop', {
      routeId: 7,
      stopKey: 'S',
      stopTypeId: 1,
      orders: [],
      actualArrival: NOW,
      actualDeparture: NOW,
    }),
    '{"id":8,"key":"S","ord',
    { error: { message: 'Error: The answer is no stop' } },
  ],
  ["a driver's first day", run('fetchDriverStatus', { driverId: 1 }), { events: [] }, { data: {} }],
  [
    'reasons',
    run('fetchReasonCodeList', { reasonType: 'CancelCode' }),
    [{ id: 2, description: 'Closed', creator: 'x', creationDate: 'y' }],
    { data: { 2: { id: 2, description: 'Closed' } } },
  ],
  [
    'languages',
    run('fetchI18nLocaleList', {}),
    [
      { description: 'English', language: 'en' },
      { description: 'English', language: 'en-GB' },
    ],
    { data: { English: { description: 'English', language: 'en-GB' } } },
  ],
  ['no configuration', run('fetchGlobalConfiguration', {}), [], { data: {} }],
  ['a server without a version', run('serverConnectivity', {}), { commercialVersion: '' }, { data: false }],
  ['SKUs', run('fetchSkuId', { skuKeyArray: ['A', 'B'] }), [null, { key: 'A', id: 5 }], { data: { A: 5 } }],
  [
    'a route built on the go',
    run('createTrailviewRoute', {
      actualStart: NOW,
      origin: { latitude: 1, longitude: 2 },
      driverId: 1,
      equipmentId: 2,
    }),
    { id: 8, status: 'STARTED' },
    { data: { 8: { route: { id: 8, status: 'DEPARTED_ORIGIN', fromTrailview: true } } } },
  ],
  [
    'locations near the driver',
    run('fetchLocationsNear', { latitude: 1, longitude: 2 }),
    [{ location: { id: 3, key: 'L' }, distanceInMeters: 40 }],
    { data: { 3: { id: 3, key: 'L', distanceInMeters: 40 } } },
  ],
  [
    'a route with its features',
    run('fetchRouteDetails', { routeId: 8, hasLoadedRouteBefore: true }),
    { route: { id: 8 }, featureStates: [{ name: 'PROACTIVE_ROUTE_OPTIMIZATION', enabled: false }] },
    {
      data: {
        result: 8,
        entities: { routes: { 8: { id: 8, description: 'summed up', proactiveRouteOptEnabled: false } } },
      },
    },
  ],
  [
    'the bare route of an older server',
    run('fetchRouteDetails', { routeId: 8 }),
    { id: 8 },
    { data: { result: 8, entities: { routes: { 8: { id: 8, description: 'summed up' } } } } },
  ],
  ...[{}, { route: {} }, { featureStates: [] }, { id: null, stops: [] }].map(
    (body): [string, ReturnType<typeof run>, unknown, unknown] => [
      `a route that is gone, as ${JSON.stringify(body)}`,
      run('fetchRouteDetails', { routeId: 8 }),
      body,
      { data: { entities: {} } },
    ],
  ),
  [
    'a route whose empty lists are left out',
    run('fetchRouteDetails', { routeId: 8 }),
    { id: 8, stops: [{ id: 1 }, { id: 2, orders: [{ id: 3 }] }] },
    {
      data: {
        result: 8,
        entities: {
          routes: { 8: { id: 8, description: 'summed up', stops: [1, 2] } },
          stops: { 1: { id: 1, orders: [] }, 2: { id: 2, orders: [3] } },
          orders: { 3: { id: 3, stopId: 2, lineItems: [] } },
        },
      },
    },
  ],
  [
    'nothing where there are no more messages',
    run('retrieveNotificationFromSequence', { pushKey: 'p', sequence: 4, module: 'M' }),
    undefined,
    { data: [] },
  ],
  [
    'the rest of a list in which something is odd',
    run('fetchRouteViewsById', { routeId: 8 }),
    [null, {}, { route: 5 }, { route: { id: 8, driverAssignments: 5 } }],
    { data: { 8: { route: { id: 8 } } } },
  ],
])('takes the answer: %s', async (_, call, body, expected) => {
  expect((await call([200, body])).answer).toEqual(expected)
})

test.each([
  undefined,
  [],
  [null],
  'gone',
  8,
  { route: 'gone' },
  { route: 8 },
  { route: [] },
  { route: null },
  { error: 'busy' },
  { route: { id: [], key: 'R' } },
  { route: { id: 8, stops: 5 } },
  { route: { id: 8, stops: [{}] } },
  { route: { id: 8, stops: [{ id: 1, orders: [{ id: 2, lineItems: [null] }] }] } },
])('an answer of %j is no sign that the route is gone', async body => {
  expect((await run('fetchRouteDetails', { routeId: 8 })([200, body])).answer).toHaveProperty('error')
})

test.each([
  [null, { data: undefined }],
  ['odd', { error: { message: 'Error: The answer is no record' } }],
])('where a record is expected, %j is none', async (body, expected) => {
  expect((await run('fetchUserConfiguration', {})([200, body])).answer).toEqual(expected)
})

test.each([
  [undefined, { data: [] }],
  [[null, { id: 3 }, 'odd'], { data: [{ id: 3 }] }],
  [{}, { error: { message: 'Error: The answer is no list' } }],
])('where a list of records is expected, %j is taken in part', async (body, expected) => {
  expect((await run('fetchReasonDelayTypes', {})([200, body])).answer).toEqual(expected)
})

test('each stop hears of a redelivery, with its own new key', async () => {
  const { answer, requests } = await run('redeliverStop', {
    routeId: 7,
    stopKeys: ['A', 'B'],
    newKeys: ['X', 'Y'],
    actualDeparture: NOW,
    undeliverableCodeId: 3,
  })([200, 1], [200, 2])
  expect(answer).toEqual({ data: [1, 2] })
  expect(
    await Promise.all(requests.map(async request => [read(request).line, (await request.json()).key])),
  ).toEqual([
    ['POST /Route/7/Stop/A/Redelivery?consumer=MERCHANDISER', 'X'],
    ['POST /Route/7/Stop/B/Redelivery?consumer=MERCHANDISER', 'Y'],
  ])
})

test('one refused stop fails the event of all', async () => {
  const arrive = run('arriveStop', { routeId: 7, stopKeys: ['A', 'B'], actualArrival: NOW })
  expect((await arrive([200], [409])).answer).toMatchObject({ error: { status: 409 } })
})

const photo = { driverId: 1, routeId: 7, albumKey: 'a/b', photoContent: 'data:image/jpeg;base64,/9j/' }

test.each<[string, ReturnType<typeof run>, Reply[], string[]]>([
  [
    'a payment',
    run('resolvePendingPayment', { paymentID: 1, amountPayed: 2, paymentMethod: { id: 3 } }),
    [[404], [200]],
    [
      '/RouteLocationPendingPayment/ResolvePendingPayment',
      '/RouteLocationPendingPayment/ResolvePendingPayment',
    ],
  ],
  [
    'a payment that the server refuses',
    run('resolvePendingPayment', { paymentID: 1, amountPayed: 2 }),
    [[500]],
    ['/RouteLocationPendingPayment/ResolvePendingPayment'],
  ],
  [
    'billing rules',
    run('fetchBillingAppliedRule', {}),
    [[500], [200, []]],
    ['/BillingAppliedRule/restrictions', '/BillingAppliedRule/restrictions'],
  ],
  [
    'billing rules without a session',
    run('fetchBillingAppliedRule', {}),
    [[403]],
    ['/BillingAppliedRule/restrictions'],
  ],
  [
    'a photo of the route',
    run('uploadPhoto', photo),
    [[404], [200], [200]],
    ['/Photo/Route/WithAlbum', '/PhotoAlbum/Route/Create', '/Photo/a%2Fb'],
  ],
  [
    'a photo of a stop',
    run('uploadPhoto', { ...photo, stopId: 3, stopKey: 'S' }),
    [[500]],
    ['/Photo/Stop/WithAlbum'],
  ],
  [
    'messages',
    run('retrieveNotificationFromSequence', { pushKey: 'p', sequence: 4, module: 'M' }),
    [[400], [200, []]],
    [
      '/NotificationMessage/Retrieve/ByPushKey/p/FromSequence/4/ModuleKey/M',
      '/NotificationMessage/Retrieve/ByPushKey/p/FromSequence/4',
    ],
  ],
])('asks an older server in its own way: %s', async (_, call, replies, paths) => {
  const { requests } = await call(...replies)
  expect(requests.map(({ url }) => new URL(url).pathname.replace('/server', ''))).toEqual(paths)
})

test('a photo goes with what it belongs to', async () => {
  const { requests } = await run('uploadPhoto', {
    ...photo,
    albumKey: 'k',
    stopId: 3,
    stopKey: 'S',
    isNewAlbum: true,
    description: 'Ramp',
  })()
  const form = await requests[0]?.formData()
  const information = form?.get('pictureInformation') as File
  const file = form?.get('file') as File
  expect(information.type).toBe('application/json')
  expect(JSON.parse(await information.text())).toEqual({
    photoAlbum: {
      key: 'k',
      user: { id: 1 },
      route: { id: 7 },
      description: 'Ramp',
      time: NOW,
      stop: { key: 'S' },
    },
  })
  expect(file.name).toBe(`k_7_3_${Date.parse(NOW)}.jpg`)
  expect([...new Uint8Array(await file.arrayBuffer())]).toEqual([0xff, 0xd8, 0xff])
})

test('assigning a driver', async () => {
  const assign = run('assignDriver', { routeId: 7, driver: { id: 1 } })
  const of = (...drivers: number[]): Reply => [200, drivers.map(id => ({ id: id * 10, driver: { id } }))]
  const lines = async (reply: Reply) =>
    (await assign(reply, [200])).requests.map(request => read(request).line)
  const find = 'POST /RouteDriver/filter?consumer=MERCHANDISER'
  const remove = (id: number) => `DELETE /RouteDriver/${id}?consumer=MERCHANDISER`
  const create = 'POST /RouteDriver?consumer=MERCHANDISER'

  expect(await lines(of())).toEqual([find, create])
  expect(await lines(of(1))).toEqual([find])
  expect(await lines(of(1, 2, 3))).toEqual([find, remove(20), remove(30)])
  expect(await lines(of(2))).toEqual([find, remove(20), create])
  expect((await assign(of(2), [500])).requests).toHaveLength(2)
})

const credentials = { username: 'ann', password: 'a&b=+% ä' }

test('the login form reaches the server as typed', async () => {
  const { requests, call } = testServer([200, { targetUrl: SERVER }])
  await call('login', credentials)
  const form = new URLSearchParams(await requests[0]?.text())
  expect(Object.fromEntries(form)).toEqual({ j_username: 'ann', j_password: 'a&b=+% ä' })
  expect(requests[0]?.headers.get('content-type')).toContain('x-www-form-urlencoded')
})

test.each<[string, { QA?: boolean }, string | undefined, string[], unknown]>([
  ['itself', {}, SERVER, [SERVER], { data: { targetUrl: SERVER } }],
  ['nowhere', {}, undefined, [SERVER], { data: { targetUrl: SERVER } }],
  [
    'another server',
    {},
    'http://us.velmora.example:8443/app/',
    [SERVER, 'https://us.velmora.example:8443/app'],
    { data: { targetUrl: 'https://us.velmora.example:8443/app/' } },
  ],
  [
    'another server, for a tester',
    { QA: true },
    'https://us.velmora.example',
    [SERVER],
    { data: { targetUrl: SERVER } },
  ],
  [
    'a foreign server',
    {},
    'https://us.velmora.example@evil.example',
    [SERVER],
    { error: { message: 'The login leads to a foreign server' } },
  ],
])('a login that leads to %s', async (_, build, targetUrl, servers, expected) => {
  const { requests, call } = testServer([200, { targetUrl }])
  expect(await call('login', credentials, {}, build)).toMatchObject(expected as object)
  expect(requests.map(({ url }) => url.replace('/login?consumer=MERCHANDISER', ''))).toEqual(servers)
})

test("checking a helper's password leaves the driver's session alone", async () => {
  const { requests, call } = testServer([200, { targetUrl: 'https://us.velmora.example' }])
  await call('helperLogin', credentials)
  expect(requests.map(request => request.credentials)).toEqual(['omit'])
})

test('surveys come with the choices of their questions', async () => {
  const entity = {
    type: 'ENTITY',
    mandatory: true,
    entity: { id: 1, key: 'Sku' },
    entityProjection: '{"filters":["a&b#"]}',
  }
  const survey = (id: number, surveyQuestions: object[]) => ({
    id,
    surveyApplyRules: [{ id, surveyType: 'STOP_ARRIVE' }],
    surveySections: [{ id, surveyQuestions }],
  })
  const { requests, call } = testServer(
    [
      200,
      [
        survey(1, [
          { id: 1, subQuestions: [{ id: 2, ...entity, entityRestriction: '{"criteriaChain":[]}' }] },
        ]),
        survey(2, [
          { id: 3, ...entity, entityRestriction: 'no JSON' },
          { id: 4, subQuestions: [{ id: 5, type: 'PICKLIST', mandatory: true, surveyQuestionDomain: [] }] },
          { id: 6, type: 'TEXT', mandatory: true },
        ]),
      ],
    ],
    [200, [{ id: 9 }]],
  )
  const answer = await call('fetchSurveys', { surveyTypes: ['STOP_ARRIVE'] })
  expect(answer).toMatchObject({
    data: {
      surveyTriggers: ['STOP_ARRIVE'],
      surveys: [
        {
          surveySections: [
            { surveyQuestions: [{ subQuestions: [{ entitiesData: [{ id: 9 }], mandatory: true }] }] },
          ],
        },
        {
          surveySections: [
            {
              // Who has nothing to choose from can't be held to an answer.
              surveyQuestions: [
                { entitiesData: [], mandatory: false },
                { subQuestions: [{ mandatory: false }] },
                { mandatory: true },
              ],
            },
          ],
        },
      ],
    },
  })
  expect(read(requests[1])).toEqual({
    line: 'POST /Sku/restrictions?consumer=MERCHANDISER',
    criteria: { filters: ['a&b#'] },
  })
})
