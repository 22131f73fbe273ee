import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Simulator, startSimulator } from '../index'
import type { ApprovalRequest, Data } from '../records'
import { asking, type Client, createClient } from '../testClient'
import { CALL_NAMES, type CallName } from '.'

/** A request with its body, and what its answer must hold. */
type Example = readonly [request: string, body?: unknown, expected?: unknown]

const TIME = '2024-05-31T08:30:00.000Z'
const NAMED = { id: expect.any(Number), key: expect.any(String), description: expect.any(String) }

const where = (attr: string, eq: unknown) => ({ criteriaChain: [{ and: [{ attr, eq }] }] })
const whereBoth = (...conditions: readonly (readonly [string, unknown])[]) => ({
  criteriaChain: [{ and: conditions.map(([attr, eq]) => ({ attr, eq })) }],
})
const query = (entity: string, body: unknown = {}, ...filters: readonly string[]) =>
  [`POST ${asking(`/${entity}/restrictions`, ...filters)}`, body] as const

function multipart(name: string, details: object) {
  const form = new FormData()
  form.append(name, new Blob([JSON.stringify(details)], { type: 'application/json' }))
  form.append('file', new Blob(['x'], { type: 'image/png' }), 'x.png')
  return form
}

const DRIVER = 'route.driverAssignments.driver.login'
const EQUIPMENT = 'route.equipmentAssignments.equipment.id'

/** In the order of a day; each stop is used for what can happen to a stop only once. */
function examplesOf(data: Data): Readonly<Record<CallName, Example>> {
  const [route] = data.routes
  const [driver] = data.drivers
  const [equipment] = data.equipment
  const [, location] = data.locations
  const [sku] = data.skus
  const stops = route!.stops
  const [order] = stops[0]!.orders
  const [line] = order!.lineItems
  const [waiting, refused] = data.approvalRequests
  const on = `POST /Route/${route?.id}`
  const at = (stop: number, event: string) => `${on}/Stop/${stops[stop]?.key}/${event}`
  const bulk = { stopBulkArriveList: [{ key: stops[4]?.key }], startBulkArrive: TIME, endBulkArrive: TIME }
  const album = { key: 'album', user: { id: driver?.id }, route: { id: route?.id } }
  const photo = multipart('pictureInformation', { photoAlbum: album })
  const hosEvent = { eventType: 'LUNCH_START', eventTime: TIME }
  const newOrder = { number: 'N1', lineItems: [{ sku: { id: sku?.id }, plannedSize1: 1 }] }
  const view = [{ route: { id: route?.id }, primaryEquipment: { key: equipment?.key } }]
  const views = (body: unknown): Example => [
    ...query('RouteView', body, 'route.id', 'primaryEquipment.key'),
    view,
  ]
  const undelivered = { actualDeparture: TIME, undeliverableCode: { id: 1 } }
  const period = { beginDate: '2000-01-01', endDate: '2100-01-01' }
  const approval = { action: 'CANCEL_ONE_STOP', status: 'PENDING' }

  return {
    fetchI18nLocaleList: [
      'GET /I18NLocale',
      undefined,
      [{ description: 'English', dateFormat: expect.any(String) }],
    ],
    fetchI18nData: query(
      'I18NResource',
      { criteriaChain: [{ and: [{ attr: 'updatedAt', gt: '1971' }] }] },
      'key',
    ),
    fetchI18nKey: [
      ...query('I18NResource', whereBoth(['key', 'Route.Locked'], ['i18nlocale.language', 'en']), 'value'),
      [{ value: expect.any(String) }],
    ],
    serverConnectivity: ['GET /ServerVersion', undefined, { commercialVersion: expect.any(String) }],
    fetchPasswordHints: ['GET /PasswordPolicy/ByLogin?login=lucia', undefined, [{ rule: '.{8,}' }]],
    forgotPassword: ['POST /User/ForgotPassword', { login: 'lucia' }],
    login: ['POST /login', new URLSearchParams({ j_username: 'lucia', j_password: 'Camion-12' })],
    helperLogin: ['POST /login', new URLSearchParams({ j_username: 'bruno', j_password: 'Camion-12' })],
    changePassword: [
      'POST /User/ChangePassword',
      { login: 'lucia', oldPassword: 'Camion-12', password: 'Camion-13', passwordConfirmation: 'Camion-13' },
    ],
    registerDevice: [
      'POST /MobileDevice/Register',
      { uniqueDeviceId: 'x' },
      { mobileDevice: { id: expect.any(Number) } },
    ],
    logDevice: ['POST /MobileDevice/7/Log', {}, { mobileDevice: { id: 7 } }],
    updatePushKey: ['POST /MobileDevice/7/UpdatePushKey?module=MERCHANDISER', { pushKey: 'key' }],
    bindModule: [
      'POST /MobileDevice/7/BindModule?returnEntity=true',
      { module: { key: 'VelmoraMerchandiser' }, appVersion: '7' },
      { id: 7 },
    ],
    fetchAppVersion: ['GET /MobileVersion/Device/7', undefined, {}],

    fetchDriver: [
      ...query('Driver', where('login', 'lucia'), 'id', 'organization.key'),
      [{ id: driver?.id }],
    ],
    fetchHelpers: [...query('Driver', where('driverType', 'HELPER'), 'login'), [{ login: 'bruno' }]],
    fetchUserConfiguration: ['GET /Configuration/loggedUser', undefined, { detailLevel: 'LINEITEM' }],
    fetchGlobalConfiguration: [
      ...query('GlobalConfiguration', {}, 'size1AliasConfig.key'),
      [{ size1AliasConfig: { key: 'CS' } }],
    ],
    fetchMapConfiguration: ['GET /MapConfiguration/TMS', undefined, { tilesets: ['streets'] }],
    fetchNodeConfiguration: ['GET /NodeConfiguration/host'],
    fetchApprovalRequestConfiguration: ['GET /ManagersApprovalRequestConfiguration/Organization/1'],
    fetchReasonCodeList: ['POST /UndeliverableCode/filter', { enabled: true }, [{ ...NAMED, type: 'B' }]],
    fetchReasonDelayTypes: [
      ...query('DelayType', where('enabled', true), 'routeDelay'),
      [{ routeDelay: true }],
    ],
    fetchDeliverySkuAvailability: [...query('DeliverySkuAvailability'), [{ allowAdditionalMaterial: true }]],
    fetchHosServiceTypeList: ['GET /HoursOfServiceType', undefined, [NAMED]],
    fetchHosServiceTypeDaysList: [
      ...query(
        'HoursOfServiceTypeDays',
        where('hoursOfServiceType.id', Reflect.get(data.lookups.HoursOfServiceType![0]!, 'id')),
        'maxDutyMinutes',
      ),
      [{ maxDutyMinutes: 600 }],
    ],
    fetchSizeAlias: ['GET /SizeAlias', undefined, [{ ...NAMED, preferredSize: 1 }]],
    fetchPaymentMethod: [
      'GET /PaymentMethod/RetrieveByOrganization/1',
      undefined,
      [{ ...NAMED, paymentMethodsTo: [NAMED, NAMED] }],
    ],
    fetchMobileDocumentTemplate: [
      ...query('MobileDocument', where('module.key', 'VelmoraMerchandiser'), 'documentTemplate.*'),
      [{ documentTemplate: { value: expect.any(String) } }],
    ],
    fetchBillingAppliedRule: [
      ...query('BillingAppliedRule', {}, 'filter', 'consolidation'),
      [{ filter: 'orderClass.pickup', consolidation: 'CREDIT' }, { filter: 'true' }],
    ],
    fetchSurveys: query('Survey', {}, 'id'),
    fetchEntitiesFromQuestion: [...query('Bank', {}, 'key'), [{ key: 'BRP' }]],

    fetchDriverStatus: [
      `GET /HOS/Status/ByDriver/${driver?.id}`,
      undefined,
      { events: [{ eventType: 'OFF_DUTY' }] },
    ],
    fetchHosSummary: [
      `POST /HOS/retrieveHOSByDriver/${driver?.id}`,
      period,
      [{ events: expect.arrayContaining([expect.objectContaining({ eventType: 'ON_DUTY' })]) }],
    ],
    fetchMileageReport: [
      'POST /Mileage/Calculate',
      { from: '2000-01-01', to: '2100-01-01' },
      [{ distance: expect.any(Number) }],
    ],
    startDuty: ['POST /HOS/StartDuty', { driver: { id: driver?.id }, events: [hosEvent] }],
    sendHosEvent: [`POST /HOS/StartLunch/${driver?.id}`, hosEvent],
    sendGeolocation: [`POST /HOS/GeoLocation/${driver?.id}`, { ...hosEvent, latitude: 1, longitude: 1 }],
    endDuty: [`POST /HOS/EndDuty/${driver?.id}`, hosEvent],
    updateDriverSequence: [
      'PATCH /Driver',
      { id: driver?.id, udfs: [{ id: 1, key: 'DRIVERSEQ', value: '8' }] },
    ],

    fetchEquipment: [...query('Equipment', where('key', 'TRUCK-1'), 'id'), [{ id: equipment?.id }]],
    fetchStartedRouteViews: [
      ...query(
        'RouteView',
        whereBoth(['route.status', 'STARTED'], ['route.helperAssignments.helper.login', 'x']),
      ),
      [],
    ],
    fetchRouteViewsByDriver: views(where(DRIVER, 'lucia')),
    fetchRouteViewsByEquipment: views(where(EQUIPMENT, equipment?.id)),
    fetchRouteViewsByDriverAndEquipment: views(whereBoth([DRIVER, 'lucia'], [EQUIPMENT, equipment?.id])),
    fetchRouteViewsByDriverOrEquipment: views({
      criteriaChain: [
        {
          and: [
            {
              or: [
                { attr: DRIVER, eq: 'lucia' },
                { attr: EQUIPMENT, eq: 0 },
              ],
            },
          ],
        },
      ],
    }),
    fetchRouteViewsById: views(where('route.id', route?.id)),
    fetchRouteViewsByKey: views(where('route.key', route?.key)),
    fetchRouteViewStops: [...query('Stop', where('route.id', route?.id), 'id'), [{ id: stops[0]?.id }]],
    fetchForroConfig: [...query('Route', where('id', route?.id), 'id'), [{ id: route?.id }]],
    assignDriver: ['POST /RouteDriver', { route: { id: route?.id }, driver: { id: driver?.id } }],
    assignEquipment: [
      'POST /RouteEquipment/batch',
      [{ route: { id: route?.id }, equipment: { id: equipment?.id } }],
    ],
    assignHelper: [
      'POST /RouteHelper',
      { route: { id: route?.id }, helper: { id: driver?.id } },
      { id: expect.any(Number) },
    ],
    unassignHelper: [`DELETE /RouteHelper/${route?.helperAssignments[0]?.id}`],
    fetchRoutePath: [`GET /Route/${route?.id}/EncodedPath`, undefined, expect.stringMatching(/^[?-~]+$/)],
    fetchRouteDetails: [
      'POST /ApplicationLoadDriver',
      { routeId: route?.id, locationsFilters: ['key'] },
      { route: { id: route?.id }, featureStates: [{ enabled: false }] },
    ],
    syncRouteByNotification: [
      'POST /ApplicationLoadDriver',
      { routeId: route?.id },
      { route: { id: route?.id } },
    ],
    fetchStopTypes: [
      `POST ${asking('/StopType/filter', 'type')}`,
      {},
      [{ type: 'DELIVERY', visibleToDriver: true }],
    ],
    fetchOrderClassList: ['GET /OrderClass', undefined, [{ ...NAMED, allowNewOrder: true, pickup: false }]],
    fetchBankList: ['GET /Bank', undefined, [NAMED]],
    fetchAllowedSkuTypes: [
      ...query('AllowedSkuType', {}, 'skuType.id'),
      [{ skuType: { id: expect.any(Number) } }],
    ],
    fetchAllowedLocationTypes: query('AllowedLocationType', {}, 'id'),
    fetchAccountType: [...query('AccountType'), [NAMED]],
    fetchLocationOrganization: [...query('Organization'), [NAMED]],
    fetchLocationType: [...query('LocationType'), [NAMED]],
    fetchTimeWindowType: [...query('TimeWindowType'), [NAMED]],
    fetchServiceTimeType: [...query('ServiceTimeType'), [NAMED]],
    fetchSkuList: [...query('Sku', {}, 'description'), [{ description: sku?.description }]],
    fetchSkuId: [...query('Sku', where('key', sku?.key), 'id'), [{ id: sku?.id }]],
    fetchSkuPricesList: [
      `GET /SkuOrganizationPriceList/Route/${route?.id}`,
      undefined,
      [{ sku: { key: expect.any(String) }, price: expect.any(Number), tax: expect.any(Number) }],
    ],
    fetchOrganizationSkuPricesList: [
      ...query('SkuOrganizationPriceList', {}, '*', 'sku.key'),
      [{ sku: { key: sku?.key } }],
    ],
    fetchSkuSizeConversions: [...query('SkuSizeConversion', {}, 'qty', 'skuChild.id'), [{ qty: 12 }]],
    fetchLocationsNear: [
      `POST ${asking('/Location/Near', 'id')}`,
      { position: location, description: location?.description },
      [{ location: { id: location?.id }, distanceInMeters: 0 }],
    ],
    fetchLocationsByDescription: [
      ...query('Location', where('description', location?.description), 'id'),
      [{ id: location?.id }],
    ],
    fetchLocationsOffline: query('Location', {}, 'id'),
    fetchLocationId: [...query('Location', where('key', location?.key), 'id'), [{ id: location?.id }]],
    fetchDriverLocationByKey: [
      ...query('Location', where('key', driver?.key), 'id', 'taxID'),
      [{ taxID: expect.any(String) }],
    ],
    addLocation: ['POST /Location', { key: 'L', organization: { id: 1 }, locationType: { id: 1 } }],

    startRoute: [`${on}/Start`, { actualStart: TIME }],
    departOrigin: [`${on}/DepartOrigin`, { actualDeparture: TIME }],
    arriveStop: [at(0, 'Arrive'), { actualArrival: TIME }],
    startService: [at(0, 'StartService'), { actualService: TIME }],
    sendStopGeolocation: [at(0, 'GeoLocation'), { arrivalLatitude: 1 }],
    sendStopServiceGeolocation: [at(0, 'GeoLocationStartService'), { serviceLatitude: 1 }],
    sendStopDepartureGeolocation: [at(0, 'GeoLocationDeparture'), { departureLatitude: 1 }],
    sendStopSignatureGeolocation: [
      `${on}/Stop/Signature/GeoLocation`,
      { stop: { key: stops[0]?.key }, latitude: 1 },
    ],
    sendStopSignature: [`${on}/Stop/Signature`, multipart('signature', { stop: { key: stops[0]?.key } })],
    sendReasonToNotSignStop: [at(0, 'NoSignature'), { signatureReasonCode: { id: 1 } }],
    sendConsignee: [
      'POST /LocationConsignee',
      { location: { id: location?.id }, name: 'Eva', jobTitle: 'Cook' },
    ],
    addOrder: [
      'POST /Order',
      { stop: { id: stops[0]?.id }, ...newOrder },
      { id: expect.any(Number), number: 'N1', lineItems: [{ sku: { id: sku?.id }, plannedSize1: 1 }] },
    ],
    sendLineItemList: ['POST /LineItem/UpdateDeliveryDetailList', { lineItemList: [{ id: line?.id }] }],
    sendOrderList: ['POST /Order/UpdateDeliveryDetailList', { orders: [{ id: order?.id }] }],
    addOrderInvoices: [
      'POST /OrderInvoice',
      { order: { id: order?.id }, generatedFormId: 'L1', totalValue: 5 },
      { id: expect.any(Number) },
    ],
    deliverOrderInvoice: ['PATCH /OrderInvoice', { id: order?.orderInvoices[0]?.id, delivered: true }],
    sendInvoiceEmail: [
      'POST /Invoice/SendEmail',
      { to: ['a@b.example'], subject: 's', body: '', attachment: '' },
    ],
    resolvePendingPayment: [
      'POST /RouteLocationPendingPayment/ResolvePendingPayment',
      { id: route?.locationPendingPayments[0]?.id, amountPayed: 5 },
    ],
    sendDocument: ['POST /StopDocument/Deliver', { id: stops[0]?.stopDocuments[0]?.id, delivered: true }],
    addConsignedSku: [
      'POST /RouteConsignedSku/AddConsignedSku',
      { location: { id: location?.id }, sku: { id: sku?.id } },
    ],
    resolveConsignedSku: ['POST /RouteConsignedSku/ResolveConsignedSku', { id: route?.consignedSkus[0]?.id }],
    addHolderMaterial: ['POST /RouteHolderMaterial', { route: { id: route?.id }, sku: { id: sku?.id } }],
    addExtraLineItem: ['POST /RouteExtraLineItem', { route: { id: route?.id } }],
    departStop: [at(0, 'Depart'), { actualDeparture: TIME }],
    departStopOnBulkArrive: [at(1, 'Depart'), { actualDeparture: TIME }],
    undeliverStop: [at(2, 'Return'), undelivered],
    redeliverStop: [at(3, 'Redelivery'), { ...undelivered, key: 'again' }],
    prepareBulkArrive: [`${on}/Stop/BulkArrive/Prepare/1`, bulk],
    cancelBulkArrive: [`${on}/Stop/BulkArrive/Cancel/1`, bulk],
    finishBulkArrive: [`${on}/Stop/BulkArrive/Finish/1`, bulk],
    cancelStop: [`${on}/Stop/Cancel`, { stops: [stops[5]?.key], cancelCode: { id: 1 }, actualCancel: TIME }],
    sendRouteDelay: [
      'POST /RouteDelay',
      { route: { id: route?.id }, delayReason: { id: 1 }, delayMinutes: 5, delayType: 'STOP' },
    ],
    informNextStop: [at(6, 'InformNextStop'), { suggestionConfirmed: 'ACCEPTED' }],
    sendStopsToReorder: [`${on}/ResequenceStops`, [{ stopKey: stops[6]?.key, plannedSequenceNum: 7 }]],
    addStop: [
      `${on}/AddStop`,
      { stop: { key: 'new', location: { id: location?.id } } },
      { key: 'new', location: { id: location?.id }, stopType: NAMED },
    ],
    addSelfBillingStop: [
      `${on}/AddStop`,
      { stop: { key: 'bill', orders: [newOrder] } },
      { orders: [{ lineItems: [{ id: expect.any(Number) }] }] },
    ],
    cloneStop: [
      `POST ${asking(`/Stop/${stops[7]?.key}/Route/${route?.id}/Clone`, 'key', 'orders.id')}`,
      { key: 'clone' },
      { key: 'clone', orders: stops[7]?.orders.map(({ id }) => ({ id })) },
    ],
    deleteOrder: [`DELETE /Order/${stops[9]?.orders[0]?.id}`],
    requestForApproval: [
      'POST /ManagersApprovalRequest',
      approval,
      { ...approval, id: expect.any(Number), timePassed: 0 },
    ],
    requestForOfflineApproval: ['POST /ManagersApprovalRequest', { ...approval, status: 'OFFLINE_APPROVED' }],
    fetchForPausedRequests: [
      ...query('ManagersApprovalRequest', where('id', waiting?.id), 'status'),
      [{ status: 'PENDING' }],
    ],
    approveTimeoutRequest: [
      `POST /ManagersApprovalRequest/Approve/${waiting?.id}?approvingStatus=TIMEOUT_APPROVED`,
      {},
    ],
    cancelRequest: [`POST /ManagersApprovalRequest/Cancel/${refused?.id}`, {}],
    uploadPhoto: ['POST /Photo/Route/WithAlbum', photo],
    uploadPhotoForNewerServers: ['POST /Photo/Stop/WithAlbum', photo],
    createPhotoAlbum: ['POST /PhotoAlbum/Stop/Create', album],
    uploadPhotoForOlderServers: ['POST /Photo/album', photo],
    submitSurveyApplied: ['POST /SurveyApplied', { surveyAnswers: [] }],
    retrieveNotificationFromSequence: [
      'GET /NotificationMessage/Retrieve/ByPushKey/key/FromSequence/0/ModuleKey/MERCHANDISER',
      undefined,
      [],
    ],
    retrieveNotificationMessages: ['POST /NotificationMessage/In', [1], []],
    ackNotificationMessages: ['POST /NotificationMessage/Ack', [1]],

    arriveDestination: [`${on}/ArriveDestination`, { actualArrival: TIME, stocks: [] }],
    completeRoute: [`${on}/Complete`, { actualComplete: TIME, amountReceived: 5 }],
    reopenRoute: [`POST /Route/ReopenRoute/${route?.id}`, {}],
    createTrailviewRoute: [
      'POST /Route/Trailview/Create',
      {
        actualStart: TIME,
        origLatitude: 1,
        origLongitude: 2,
        driverAssignments: [{ driver: { id: driver?.id } }],
        equipmentAssignments: [{ equipment: { id: equipment?.id } }],
      },
      { id: expect.any(Number), status: 'DEPARTED_ORIGIN' },
    ],
    logout: ['GET /logout'],
  }
}

/** They send the same request as another call, which gives it its name. */
const SAME_REQUEST: readonly CallName[] = ['departStopOnBulkArrive', 'uploadPhotoForNewerServers']

let simulator: Simulator
let client: Client
let examples: ReturnType<typeof examplesOf>
beforeAll(async () => {
  simulator = await startSimulator()
  client = createClient(simulator)
  const { data } = simulator
  const request: ApprovalRequest = {
    id: 1,
    action: 'CANCEL_ONE_STOP',
    status: 'PENDING',
    timePassed: 0,
    resumeDate: TIME,
  }
  data.approvalRequests = [request, { ...request, id: 2 }]
  const [order] = data.routes[0]!.stops[0]!.orders
  order!.orderInvoices = [{ id: 1, order: { id: order!.id }, generatedFormId: 'L0' }]
  examples = examplesOf(data)
})
afterAll(() => simulator.close())

test('there is an example of every call', () => {
  expect(new Set(Object.keys(examples))).toEqual(new Set(CALL_NAMES))
})

test('every call is answered with what its readers need', async () => {
  for (const [name, [request, body, expected = {}]] of Object.entries(examples)) {
    const { status, data } = await client.send(request, body)
    const { call, reason } = simulator.requests.at(-1) ?? {}
    expect({ name, status, reason }).toEqual({ name, status: 200, reason: undefined })
    if (!SAME_REQUEST.includes(name as CallName)) expect(call).toBe(name)
    const isStart = Array.isArray(expected) && expected.length > 0 && Array.isArray(data)
    expect({ name, data: isStart ? data.slice(0, expected.length) : data }).toMatchObject({ data: expected })
  }
})
