import { afterAll, expect, test } from 'vitest'
import { startSimulator } from '../simulator'
import { workHere } from '../src/app/threads/workHere'
import { i18nNativeResources } from '../src/i18n/nativeResources'
import { buildInfo } from '../src/platform/buildInfo'
import { systemClock } from '../src/platform/clock'
import type { ApiCallName, ArgsOf, DataOf } from '../src/server/callServer'
import { generateSizesFilters } from '../src/server/query'
import { ALL_SURVEY_TYPES } from '../src/survey/constants'
import { createDevice } from './driverApp'

/** It answers only with what it's asked for. */
const simulator = await startSimulator({ isTerse: true })
afterAll(() => simulator.close())
const { data, control, url } = simulator
const { callServer } = workHere(createDevice().fetch, systemClock, buildInfo)

const nth = <Item>(items: readonly Item[] | undefined, index = 0): Item => {
  const item = items?.[index]
  if (item === undefined) throw new Error(`No item ${index}`)
  return item
}
const { lookups, submissions } = data
const idOf = (entity: string, index = 0) => (nth(lookups[entity], index) as { id: number }).id
const [lucia, bruno, carla] = [nth(data.drivers), nth(data.drivers, 2), nth(data.drivers, 3)]
const [cases, units] = [nth(lookups.SizeAlias), nth(lookups.SizeAlias, 1)]
const [cash, card, check] = [
  nth(data.paymentMethods),
  nth(data.paymentMethods, 1),
  nth(data.paymentMethods, 2),
]
const organization = nth(lookups.Organization)
const sale = nth(lookups.OrderClass)
const truck = nth(data.equipment)
const shop = nth(data.locations, 1)
const route = nth(data.routes)
const otherRoute = nth(data.routes, 1)
const stop = (index: number) => nth(route.stops, index)
const order = nth(stop(0).orders)
const line = nth(order.lineItems)
const { sku } = line
const loan = nth(route.consignedSkus)
const debt = nth(route.locationPendingPayments)
const document = nth(stop(0).stopDocuments)

/** The ids that the server is going to give: 1 is for the next record of that kind. */
const newIds = (kind: string) => {
  const last = data.nextId(kind)
  return (count: number) => last + count
}
const newStop = newIds('stop')
const newOrder = newIds('order')
const newRoute = newIds('route')(1)
const request = newIds('approvalRequest')(1)
const invoice = newIds('orderInvoice')(1)

control.requireApprovals(true)
control.releaseSurveys(true, ['ROUTE_START_ROUTE', 'DEPART_STOP', 'HOS_OFF_DUTY'])
Object.assign(data.appVersion, { url: 'https://velmora.example/app.apk', checksum: 'abc' })
Object.assign(route, { proactiveRouteOptConfig: { id: 5 } })
data.lastSequences.phone = 0
const message = nth(control.notify('STOP', 'UPDATE', stop(0).id))

const NOW = '2026-12-22T08:30:00.000Z'
const LATER = '2026-12-22T08:45:00.000Z'
const ALWAYS = { beginDate: '2000-01-01T00:00:00.000Z', endDate: '2100-01-01T00:00:00.000Z' }
const PICTURE = 'data:image/png;base64,iVBORw0KGgo='
const { id: routeId } = route
const at = (index: number) => ({ routeId, stopKeys: [stop(index).key] })
const position = { latitude: -34.9, longitude: -56.2, accuracy: 12, provider: 'GPS' }
const group = { routeId, bulkArriveGroupId: 1, stops: [{ key: stop(5).key }, { key: stop(6).key }] }
const event = { driverId: lucia.id, eventTime: NOW }
const album = { routeId, driverId: lucia.id, stopId: stop(0).id, stopKey: stop(0).key, albumKey: 'album' }
const photo = { ...album, description: 'Ramp', isNewAlbum: true, photoContent: PICTURE }
const approval = {
  action: 'CANCEL_ONE_STOP',
  cancelCode: { id: idOf('CancelCode') },
  route: { id: routeId },
  driver: { id: lucia.id },
  stop: { id: stop(4).id },
} as const
const question = {
  id: 1,
  type: 'ENTITY',
  entity: { id: 1, key: 'Bank' },
  entityProjection: '{"filters":["id","key"]}',
  entityRestriction: '{"criteriaChain":[]}',
}

/** Fields that must hold something, whatever it is. */
const filled = (names: string): Readonly<Record<string, never>> =>
  Object.fromEntries(names.split(' ').map(name => [name, expect.anything() as never]))
const named = filled('id key description')
const place = filled('id key description addressLine1 city latitude longitude')
/** A list or table with such a record in it. */
const including = (record: object) =>
  expect.toSatisfy(records => Object.values(records).some(found => matches(found, record)))
const matches = (found: unknown, record: object) => {
  try {
    expect(found).toMatchObject(record)
    return true
  } catch {
    return false
  }
}

const routeViews = {
  [routeId]: {
    route: {
      ...filled('id key date description plannedStart totalStops'),
      status: 'NOT_STARTED',
      organization: named,
      driverAssignments: [{ ...filled('id'), driver: { id: lucia.id, login: 'lucia' } }],
      helperAssignments: [{ ...filled('id'), helper: { id: bruno.id, login: 'bruno' } }],
    },
    primaryEquipment: { id: truck.id, key: truck.key },
  },
} as const

/** What is read of an answer. */
type Needed<Value> = Value extends object ? { readonly [Field in keyof Value]?: Needed<Value[Field]> } : Value

interface Example<Name extends ApiCallName> {
  readonly args: ArgsOf<Name>
  /** Of a list, the first items. */
  readonly answer?: Needed<DataOf<Name>>
  /** What the server has afterwards in one of its records. */
  readonly kept?: readonly [record: object, fields: object]
}

/** In the order of a day, since a stop can be finished only once. */
const examples: { readonly [Name in ApiCallName]: Example<Name> } = {
  // before the login
  fetchI18nLocaleList: { args: {}, answer: { English: { language: 'en', ...filled('dateFormat') } } },
  fetchI18nData: {
    args: { locale: 'en', i18nNativeResources: { ...i18nNativeResources, LOCKED: 'Route.Locked' } },
    answer: [{ key: 'Route.Locked', i18nlocale: { language: 'en' }, ...filled('value updatedAt') }],
  },
  fetchI18nKey: { args: { key: 'Route.Locked', locale: 'es' }, answer: filled('value') },
  serverConnectivity: { args: {}, answer: true },
  fetchPasswordHints: { args: { username: 'lucia' }, answer: [{ rule: '.{8,}', ...filled('resource') }] },
  forgotPassword: { args: { username: 'lucia' } },

  // the session and the phone
  login: { args: { username: 'lucia', password: 'Camion-12' }, answer: { targetUrl: url } },
  helperLogin: { args: { username: 'bruno', password: 'Camion-12' } },
  changePassword: {
    args: {
      username: 'lucia',
      currentPassword: 'Camion-12',
      newPassword: 'Bus-1234',
      confirmNewPassword: 'Bus-1234',
    },
    kept: [nth(data.users), { login: 'lucia', password: 'Bus-1234' }],
  },
  registerDevice: {
    args: { mobileDevice: { uniqueDeviceId: 'x', deviceModel: 'Phone', platform: 'Android' } },
    answer: filled('id'),
  },
  bindModule: {
    args: { mobileDeviceId: 7, version: buildInfo.version, module: buildInfo.module },
    answer: { id: 7 },
  },
  logDevice: {
    args: { mobileDeviceId: 7, mobileDeviceLog: { device: { id: 7 }, user: { id: lucia.id }, fromIP: null } },
    answer: {},
  },
  fetchAppVersion: { args: { mobileDeviceId: 7 }, answer: filled('url checksum') },
  updatePushKey: {
    args: { deviceId: 7, pushKey: 'new phone', module: buildInfo.module },
    kept: [data.lastSequences, { 'new phone': 0 }],
  },

  // configuration, and lists to choose from
  fetchUserConfiguration: {
    args: {},
    answer: { detailLevel: 'LINEITEM', routeListCriteria: 'DRIVER', defaultHoursOfServiceType: named },
  },
  fetchGlobalConfiguration: {
    args: {},
    answer: {
      size1AliasConfig: { id: cases.id, key: 'CS' },
      size2AliasConfig: { id: units.id, key: 'UN' },
      ...filled('size3AliasConfig authConfigId allowChatBetweenDrivers'),
    },
  },
  fetchMapConfiguration: { args: {}, answer: { tilesets: ['streets'], ...filled('tmsUrl') } },
  fetchNodeConfiguration: { args: {}, answer: {} },
  fetchApprovalRequestConfiguration: {
    args: { id: organization.id },
    answer: { enableConfigs: true, approvingWaitingTime: 1, enableReasonsToCancelAStop: true },
  },
  fetchReasonCodeList: {
    args: { reasonType: 'ReasonCode' },
    answer: {
      [idOf('ReasonCode')]: { ...named, reasonCodeType: 'D', delivery: true, shorts: true },
      [idOf('ReasonCode', 6)]: { reasonCodeType: 'S', signature: true },
    },
  },
  fetchReasonDelayTypes: { args: {}, answer: [filled('id description routeDelay stopDelay')] },
  fetchDeliverySkuAvailability: {
    args: {},
    answer: filled('allowCancelledReturned allowRouteChildSku allowAdditionalMaterial'),
  },
  fetchSizeAlias: { args: {}, answer: { [cases.id]: { ...named, preferredSize: 1, ...filled('icon') } } },
  fetchStopTypes: {
    args: {},
    answer: {
      [idOf('StopType')]: { ...named, type: 'DELIVERY', locationRequired: true },
      [idOf('StopType', 4)]: { type: 'CARGO_BILLING', visibleToDriver: false },
    },
  },
  fetchOrderClassList: {
    args: {},
    answer: { [sale.id]: { ...named, allowNewOrder: true, pickup: false, allDamaged: false } },
  },
  fetchBankList: { args: {}, answer: { [idOf('Bank')]: named } },
  fetchAllowedSkuTypes: {
    args: { orderClassArray: [sale.id] },
    answer: [{ skuType: filled('id'), orderClass: { id: sale.id } }],
  },
  fetchAllowedLocationTypes: {
    args: { locationTypeArray: [idOf('LocationType')] },
    answer: {
      [idOf('AllowedLocationType')]: {
        locationType: { id: idOf('LocationType') },
        orderClass: { id: sale.id },
      },
    },
  },
  fetchAccountType: { args: {}, answer: [named] },
  fetchLocationOrganization: { args: {}, answer: [named] },
  fetchLocationType: { args: {}, answer: [named] },
  fetchTimeWindowType: { args: {}, answer: [named] },
  fetchServiceTimeType: { args: {}, answer: [named] },

  // the driver
  fetchDriver: {
    args: { username: 'lucia' },
    answer: {
      ...filled('id name key trailview'),
      login: 'lucia',
      unitSystem: 'METRIC',
      organization: { id: organization.id, key: 'MVD' },
      udfs: Object.fromEntries(lucia.udfs.map(udf => [udf.id, { ...udf }])),
    },
  },
  fetchHelpers: {
    args: { query: 'car', driversAndHelpersId: [lucia.id, bruno.id] },
    answer: { result: [carla.id], entities: { drivers: { [carla.id]: filled('id login name') } } },
  },
  fetchEquipment: {
    args: { equipmentKey: 'TRUCK-1' },
    answer: { [truck.id]: { ...named, organization: { key: 'MVD' } } },
  },
  fetchDriverStatus: {
    args: { driverId: lucia.id },
    answer: { eventType: 'OFF_DUTY', ...filled('eventTime') },
  },
  fetchHosServiceTypeList: {
    args: {},
    answer: {
      [idOf('HoursOfServiceType')]: {
        ...filled('id description allowBreakAppointment allowLunchAppointment allowWaitAppointment'),
        ...filled('breakTimeDurationMinutes breakTimeThresholdMinutes forceBreakTime'),
        ...filled('lunchTimeDurationMinutes lunchTimeThresholdMinutes forceLunchTime'),
        ...filled('inferDriveTimeBasedRouteActions'),
      },
    },
  },
  fetchHosServiceTypeDaysList: {
    args: { activeHosTypeId: idOf('HoursOfServiceType') },
    answer: [{ maxDutyMinutes: 600, monday: true, sunday: false }],
  },
  fetchHosSummary: {
    args: { driverId: lucia.id, ...ALWAYS },
    answer: [{ events: including(filled('id eventType eventTime')) }],
  },
  fetchMileageReport: {
    args: ALWAYS,
    answer: [
      {
        ...filled('routeKey departureTime distance departureLocationKey departureLocationDescription'),
        ...filled('arrivalLocationKey arrivalLocationDescription'),
      },
    ],
  },
  fetchSurveys: {
    args: { surveyTypes: ALL_SURVEY_TYPES },
    answer: {
      surveyTriggers: ['ROUTE_START_ROUTE', 'DEPART_STOP', 'HOS_OFF_DUTY'],
      surveys: including({
        title: 'Shelf check',
        surveyApplyRules: [{ surveyType: 'DEPART_STOP' }],
        surveySections: [
          { surveyQuestions: [{}, { type: 'ENTITY', entitiesData: including(named) }, { type: 'RATING' }] },
        ],
      }),
    },
  },
  fetchEntitiesFromQuestion: {
    args: { question },
    answer: { ...question, entitiesData: including({ id: idOf('Bank') }) },
  },
  fetchPaymentMethod: {
    args: { organizationId: organization.id },
    answer: {
      entities: {
        paymentMethods: {
          [check.id]: {
            ...filled('id key description askPaymentDocument documentSize documentMask numberOfDays'),
            allowPendingPayment: true,
            paymentMethodsTo: [cash.id, card.id],
          },
        },
      },
    },
  },
  fetchMobileDocumentTemplate: {
    args: {},
    answer: [{ ...filled('id description filter context'), documentTemplate: filled('value') }],
  },
  fetchBillingAppliedRule: {
    args: {},
    answer: [
      { billingAppliedRuleType: 'ORDER', filter: 'orderClass.pickup', consolidation: 'CREDIT' },
      { filter: 'true', ...filled('lineItemTaxFormula orderTaxFormula') },
      {
        ...filled('lineItemUnitPrice'),
        templates: [
          { ...filled('value description documentTemplateType'), locale: { language: 'en' } },
          { locale: { language: 'es', description: 'Español' } },
        ],
      },
    ],
  },

  // choosing and loading a route
  fetchRouteViewsByDriver: { args: { login: 'lucia' }, answer: routeViews },
  fetchRouteViewsByEquipment: { args: { equipmentId: truck.id }, answer: routeViews },
  fetchRouteViewsByDriverAndEquipment: {
    args: { login: 'lucia', equipmentId: truck.id },
    answer: routeViews,
  },
  fetchRouteViewsByDriverOrEquipment: {
    args: { login: 'nobody', equipmentId: truck.id },
    answer: routeViews,
  },
  fetchRouteViewsByKey: { args: { routeId: route.key }, answer: routeViews },
  fetchRouteViewsById: { args: { routeId }, answer: routeViews },
  fetchRouteViewStops: {
    args: { routeId },
    answer: {
      [stop(0).id]: {
        ...filled('plannedArrival plannedSize1'),
        location: place,
        transport: { key: 'LOAD-1' },
      },
    },
  },
  fetchRoutePath: { args: { routeId }, answer: expect.stringMatching(/^[?-~]+$/) },
  fetchForroConfig: { args: { routeId }, answer: { id: routeId, proactiveRouteOptConfig: { id: 5 } } },
  fetchRouteDetails: {
    args: {
      routeId,
      hasLoadedRouteBefore: false,
      billingRulesEnabled: true,
      mobileDocumentsEnabled: true,
      orderWithKeyEnabled: true,
      signatureReasonCodeEnabled: true,
    },
    answer: {
      result: routeId,
      entities: {
        routes: { [routeId]: { key: route.key, proactiveRouteOptEnabled: true } },
        lineItems: { [line.id]: { key: line.key, sku: sku.id, orderId: order.id } },
      },
    },
  },
  syncRouteByNotification: {
    args: {
      routeId,
      payloadFilter: {
        routeFilters: ['id', 'key', 'status'],
        stopFilters: ['id', 'key', 'plannedSequenceNum', 'actualArrival', 'cancelCode.id'],
        ordersFilters: ['id', 'number', ...generateSizesFilters('', { withAliasConfig: true })],
        lineItemsFilters: ['id', 'lineItemID', ...generateSizesFilters('', { withAliasConfig: true })],
      },
    },
    answer: { result: routeId, entities: { stops: { [stop(1).id]: { plannedSequenceNum: 2 } } } },
  },
  fetchSkuPricesList: {
    args: { routeId },
    answer: [{ sku: filled('key'), ...filled('price appliedTax tax') }],
  },
  fetchSkuSizeConversions: {
    args: {
      skuIds: data.skus.map(({ id }) => id),
      skuChildIds: [loan.sku.id],
      billingRulesEnabled: true,
      mobileDocumentsEnabled: true,
    },
    answer: {
      entities: {
        skuSizeConversions: Object.fromEntries(
          data.skuSizeConversions.map(({ id, sku, skuChild, qty }) => [
            id,
            { sku: sku.id, skuChild: skuChild.id, qty, sizeAlias: units.id, parentSkuSizeAlias: cases.id },
          ]),
        ),
      },
    },
  },
  fetchSkuList: {
    args: { skuBlackList: [{ attr: 'key', neq: nth(data.skus).key }], mobileDocumentsEnabled: true },
    answer: [
      {
        ...filled('id key description brand organization skuType skuGroup secondaryQty'),
        baseUnit: { id: units.id, preferredSize: 2 },
        secondaryUnit: { id: cases.id },
      },
    ],
  },
  fetchOrganizationSkuPricesList: {
    args: { skuBlackList: [{ attr: 'sku.key', neq: nth(data.skus).key }] },
    answer: [{ sku: { key: nth(data.skus, 1).key }, ...filled('price appliedTax tax') }],
  },
  fetchSkuId: { args: { skuKeyArray: [sku.key, 'unknown'] }, answer: { [sku.key]: sku.id } },
  assignDriver: {
    args: { routeId: otherRoute.id, driver: lucia },
    kept: [otherRoute, { driverAssignments: [{ driver: { login: 'lucia' } }] }],
  },
  assignEquipment: {
    args: { routeId: otherRoute.id, equipment: truck },
    kept: [otherRoute, { equipmentAssignments: [{ equipment: { key: 'TRUCK-1' }, principal: true }] }],
  },
  assignHelper: {
    args: { routeId, helperId: carla.id },
    answer: filled('id'),
    kept: [route, { helperAssignments: [{}, { helper: { login: 'carla' } }] }],
  },
  unassignHelper: {
    args: { helperAssignmentId: nth(route.helperAssignments).id },
    kept: [route, { helperAssignments: [{ helper: { login: 'carla' } }] }],
  },

  // customers
  fetchLocationsNear: {
    args: { latitude: shop.latitude, longitude: shop.longitude },
    answer: {
      [shop.id]: {
        ...place,
        consignees: [filled('id name jobTitle'), {}],
        distanceInMeters: 0,
        ...filled('distanceInMiles distanceInKilometers'),
      },
    },
  },
  fetchLocationsByDescription: { args: { query: shop.description }, answer: { [shop.id]: place } },
  fetchLocationsOffline: { args: {}, answer: { [shop.id]: place } },
  fetchLocationId: { args: { locationKey: shop.key }, answer: [{ id: shop.id }] },
  fetchDriverLocationByKey: {
    args: { key: lucia.key },
    answer: { ...named, ...filled('addressLine1 taxID taxType') },
  },
  addLocation: {
    args: {
      key: 'NEW',
      description: 'Bar Nuevo',
      organization: { id: organization.id },
      locationType: { id: idOf('LocationType') },
      phone1: '2901',
      deliveryDays: 'M,W',
    },
    kept: [data.locations, including({ key: 'NEW', phone1: '2901', locationType: { key: 'BAR' } })],
  },

  // hours of service
  startDuty: {
    args: { ...event, hosType: 'ON_DUTY', hoursOfServiceTypeId: idOf('HoursOfServiceType') },
    kept: [data.hosEvents, including({ eventType: 'ON_DUTY', eventTime: NOW })],
  },
  sendHosEvent: {
    args: { ...event, hosType: 'LUNCH_START' },
    kept: [data.hosEvents, including({ eventType: 'LUNCH_START', eventTime: NOW })],
  },
  sendGeolocation: {
    args: { ...event, ...position, eventType: 'LUNCH_START', accuracyMeters: 12 },
  },
  endDuty: {
    args: { ...event, hosType: 'OFF_DUTY' },
    kept: [data.hosEvents, including({ eventType: 'OFF_DUTY', eventTime: NOW })],
  },

  // on the road
  startRoute: {
    args: { routeId, actualStart: NOW },
    kept: [route, { status: 'STARTED', actualStart: NOW }],
  },
  fetchStartedRouteViews: {
    args: { login: 'lucia' },
    answer: { [routeId]: { route: { status: 'STARTED' }, primaryEquipment: { id: truck.id } } },
  },
  departOrigin: {
    args: { routeId, actualDeparture: NOW },
    kept: [route, { status: 'DEPARTED_ORIGIN', actualDeparture: NOW }],
  },
  sendRouteDelay: {
    args: {
      routeId,
      stopId: stop(0).id,
      delayReasonId: idOf('DelayType'),
      delayMinutes: 20,
      delayType: 'STOP',
    },
    kept: [submissions.delays, [{ stop: { id: stop(0).id }, delayMinutes: 20, delayType: 'STOP' }]],
  },
  informNextStop: {
    args: {
      routeId,
      stopKey: stop(3).key,
      confirmedDate: NOW,
      lastRouteSync: NOW,
      suggestionConfirmed: 'REFUSED',
      proactiveRouteOptApplied: false,
    },
    kept: [stop(3), { plannedSequenceNum: 1 }],
  },
  sendStopsToReorder: {
    args: {
      routeId,
      stops: Object.fromEntries(
        route.stops.map(({ id, key }, index) => [id, { id, key, plannedSequenceNum: index + 10 }]),
      ),
    },
    kept: [stop(3), { plannedSequenceNum: 13 }],
  },

  // at a stop
  arriveStop: { args: { ...at(0), actualArrival: NOW }, kept: [stop(0), { actualArrival: NOW }] },
  startService: { args: { ...at(0), actualService: NOW }, kept: [stop(0), { actualService: NOW }] },
  sendStopGeolocation: {
    args: { ...at(0), ...position },
    kept: [stop(0).positions, [{ arrivalLatitude: -34.9, arrivalMobileGpsProvider: 'GPS' }]],
  },
  sendStopServiceGeolocation: {
    args: { ...at(1), ...position },
    kept: [stop(1).positions, [{ serviceLatitude: -34.9, serviceMobileGPSProvider: 'GPS' }]],
  },
  sendStopSignatureGeolocation: {
    args: { ...at(2), ...position },
    kept: [stop(2).positions, [{ latitude: -34.9, mobileGpsProvider: 'GPS' }]],
  },
  sendStopDepartureGeolocation: {
    args: { ...at(3), ...position },
    kept: [stop(3).positions, [{ departureLatitude: -34.9, departureMobileGpsProvider: 'GPS' }]],
  },
  sendStopSignature: {
    args: {
      ...at(0),
      signatureHashCode: 'hash',
      consigneeValue: 'Gabriela Sosa',
      rating: 5,
      filename: 'signature.png',
      fileRaw: PICTURE,
    },
    kept: [
      stop(0),
      {
        signature: {
          name: 'Gabriela Sosa',
          rating: 5,
          hashCode: 'hash',
          file: { name: 'signature.png', content: expect.stringMatching(/;base64,iVBORw0KGgo=$/) },
        },
      },
    ],
  },
  sendReasonToNotSignStop: {
    args: { ...at(0), signatureReasonCodeId: 9 },
    kept: [stop(0), { signatureReasonCode: { id: 9 } }],
  },
  sendConsignee: {
    args: { location: { id: shop.id }, name: 'Eva', jobTitle: 'Cook' },
    kept: [shop.consignees, including({ name: 'Eva', jobTitle: 'Cook' })],
  },
  addOrder: {
    args: {
      routeId,
      stopId: stop(0).id,
      stopKey: stop(0).key,
      orderWithKeyEnabled: true,
      order: {
        key: 'new order',
        number: 'N-1',
        newOrder: true,
        orderClass: sale,
        paymentMethod: { id: card.id },
        plannedSize1: 2,
        lineItems: [
          { key: 'new line', lineItemID: 'N-1-1', sku: { id: sku.id }, plannedSize1: 2, totalPrice: 9 },
        ],
      },
    },
    answer: {
      result: newOrder(1),
      entities: {
        orders: {
          [newOrder(1)]: { key: 'new order', number: 'N-1', paymentMethod: card.id, plannedSize1: 2 },
        },
        lineItems: including({ key: 'new line', sku: sku.id, plannedSize1: 2, totalPrice: 9 }),
      },
    },
  },
  deleteOrder: {
    args: { orderId: newOrder(1) },
    kept: [stop(0), { orders: stop(0).orders.map(({ id }) => ({ id })) }],
  },
  sendLineItemList: {
    args: {
      orderWithKeyEnabled: true,
      lineItemList: [{ id: 1, key: line.key, actualSize1: 3, damagedSize1: 1, shortReasonCode: { id: 2 } }],
    },
    kept: [line, { actualSize1: 3, damagedSize1: 1, shortReasonCode: { id: 2 } }],
  },
  sendOrderList: {
    args: {
      orderList: [
        {
          id: order.id,
          paymentMethod: { id: card.id },
          orderPayments: [
            { amount: 30, sequence: 1, documentKey: '123456', paymentMethod: { id: card.id } },
            {
              amount: 20,
              sequence: 2,
              documentKey: '',
              paymentMethod: { id: check.id },
              dueDate: '2027-01-31',
              bank: { id: idOf('Bank') },
            },
          ],
        },
      ],
    },
    kept: [
      order,
      {
        paymentMethod: { key: 'CARD' },
        orderPayments: [
          { amount: 30, documentKey: '123456' },
          { sequence: 2, dueDate: '2027-01-31', bank: { key: 'BRP' }, paymentMethod: { key: 'CHECK' } },
        ],
      },
    ],
  },
  addOrderInvoices: {
    args: { orderKey: order.key, printedFormId: '00001', generatedFormId: 'L0413', totalValue: 1200 },
    answer: { id: invoice },
    kept: [order.orderInvoices, [{ printedFormId: '00001', generatedFormId: 'L0413', totalValue: 1200 }]],
  },
  updateDriverSequence: {
    args: { driverId: lucia.id, udf: { ...nth(lucia.udfs, 1), value: '0000413' } },
    kept: [lucia, { udfs: [{ key: 'DRIVERLETTER' }, { key: 'DRIVERSEQ', value: '0000413' }] }],
  },
  sendInvoiceEmail: {
    args: { orderKey: order.key, to: ['a@b.example'], subject: 'Invoice', body: '', attachment: '<p>' },
    kept: [submissions.emails, [{ orderKey: order.key, to: ['a@b.example'], attachment: '<p>' }]],
  },

  // leaving it, in one way or another
  departStop: { args: { ...at(0), actualDeparture: LATER }, kept: [stop(0), { actualDeparture: LATER }] },
  addConsignedSku: {
    args: {
      routeId,
      consignedSku: {
        dateConsigned: NOW,
        location: { id: shop.id },
        sku: { id: loan.sku.id },
        actualSize1: 2,
        size1Alias: { id: units.id },
      },
    },
    kept: [route.consignedSkus, including({ actualSize1: 2, newRouteConsignedSku: true })],
  },
  resolveConsignedSku: {
    args: { consignedSku: { id: loan.id, amountReceived: 500, actualSize1: 2 } },
    kept: [loan, { amountReceived: 500, actualSize1: 2 }],
  },
  resolvePendingPayment: {
    args: { paymentID: debt.id, amountPayed: 40, paymentMethod: { id: card.id }, paymentDocument: '7' },
    kept: [debt, { amountPayed: 40, paymentMethod: { id: card.id }, paymentDocument: '7' }],
  },
  sendDocument: { args: { documentId: document.id, delivered: true }, kept: [document, { delivered: true }] },
  deliverOrderInvoice: {
    args: { orderInvoiceId: invoice, delivered: false },
    kept: [order.orderInvoices, [{ id: invoice, delivered: false }]],
  },
  departStopOnBulkArrive: {
    args: { ...at(1), actualDeparture: LATER },
    kept: [stop(1), { actualDeparture: LATER }],
  },
  undeliverStop: {
    args: { ...at(2), actualDeparture: LATER, undeliverableCodeId: 4 },
    kept: [stop(2), { returned: true, undeliverableCode: { id: 4 }, actualDeparture: LATER }],
  },
  requestForApproval: {
    args: { payload: { ...approval, status: 'PENDING' } },
    answer: { id: request, action: 'CANCEL_ONE_STOP', ...filled('timePassed resumeDate') },
  },
  fetchForPausedRequests: {
    args: { requestId: request },
    answer: [{ status: 'PENDING', ...filled('timePassed resumeDate') }],
  },
  approveTimeoutRequest: {
    args: { requestId: request },
    kept: [data.approvalRequests, [{ status: 'TIMEOUT_APPROVED' }]],
  },
  cancelRequest: { args: { requestId: request }, kept: [data.approvalRequests, [{ status: 'CANCELED' }]] },
  requestForOfflineApproval: {
    args: { payload: { ...approval, status: 'TOKEN_APPROVED', token: '123456', isOfflineModeActive: true } },
    kept: [data.approvalRequests, [{}, { status: 'TOKEN_APPROVED', token: '123456' }]],
  },
  cancelStop: {
    args: { routeId, stopsKeys: [{ key: stop(4).key }], cancelId: 6, actualCancelTime: LATER },
    kept: [stop(4), { canceled: true, cancelCode: { id: 6 }, actualDeparture: LATER }],
  },
  prepareBulkArrive: { args: group, kept: [stop(6), { bulkArriveGroup: 1, ...filled('actualSequenceNum') }] },
  cancelBulkArrive: { args: group, kept: [stop(6), { actualSequenceNum: undefined }] },
  finishBulkArrive: {
    args: { ...group, actualStartTime: NOW, actualFinishTime: LATER },
    kept: [stop(6), { actualArrival: NOW, actualDeparture: LATER }],
  },

  // new stops
  addStop: {
    args: { routeId, stopKey: 'added', locationId: shop.id, stopTypeId: idOf('StopType') },
    answer: {
      result: newStop(1),
      entities: {
        stops: {
          [newStop(1)]: {
            key: 'added',
            location: shop.id,
            stopType: idOf('StopType'),
            ...filled('plannedSequenceNum plannedArrival'),
          },
        },
        locations: { [shop.id]: place },
      },
    },
  },
  redeliverStop: {
    args: {
      ...at(3),
      actualDeparture: LATER,
      undeliverableCodeId: 3,
      newKeys: ['again'],
      tw1Open: '16:30:00',
    },
    kept: [route.stops, including({ key: 'again', suggestedTimeWindowOpen: '16:30:00' })],
  },
  cloneStop: {
    args: { routeId, originalStopKey: stop(7).key, newStopKey: 'clone', billingRulesEnabled: true },
    answer: {
      result: newStop(3),
      entities: {
        stops: {
          [newStop(3)]: {
            ...filled('location stopType plannedSequenceNum'),
            key: 'clone',
            orders: stop(7).orders.map(({ id }) => id),
          },
        },
      },
    },
  },
  addSelfBillingStop: {
    args: {
      routeId,
      actualArrival: LATER,
      actualDeparture: LATER,
      stopKey: 'self-billing',
      stopTypeId: idOf('StopType', 4),
      orders: [
        {
          newOrder: true,
          number: 'B-1',
          selfBillingType: 'TYPE_SELF_BILLING_MISSING',
          actualSize1: 1,
          lineItems: [
            { lineItemID: 'B-1-1', sku, actualSize1: 1, shortReasonCode: { id: 8 }, totalPrice: 793 },
          ],
        },
      ],
      locationId: shop.id,
      transportId: stop(0).transport?.id,
    },
    answer: {
      result: newStop(4),
      entities: {
        stops: { [newStop(4)]: { key: 'self-billing', location: shop.id, orders: [newOrder(2)] } },
        stopTypes: { [idOf('StopType', 4)]: { type: 'CARGO_BILLING' } },
        lineItems: including({ sku: sku.id, actualSize1: 1, shortReasonCode: { id: 8 }, totalPrice: 793 }),
      },
    },
  },

  // from other apps, photos, surveys and messages
  addHolderMaterial: {
    args: {
      routeId,
      holderMaterial: { sku: { id: sku.id }, size1Quantity: 4, size1Alias: { id: cases.id } },
    },
    kept: [route.holderMaterials, including({ sku: { id: sku.id }, size1Quantity: 4 })],
  },
  addExtraLineItem: {
    args: { routeId, extraLineItem: { sku: { key: sku.key } } },
    kept: [route.extraLineItems, [{ sku: { key: sku.key } }]],
  },
  uploadPhoto: {
    args: photo,
    kept: [
      submissions.photos,
      [{ album: { key: 'album', description: 'Ramp', stop: { key: stop(0).key } } }],
    ],
  },
  uploadPhotoForNewerServers: { args: photo, kept: [submissions.photos, { length: 2 }] },
  createPhotoAlbum: { args: album, kept: [submissions.photos, { length: 3 }] },
  uploadPhotoForOlderServers: { args: photo, kept: [submissions.photos, { length: 4 }] },
  submitSurveyApplied: {
    args: { surveyApplied: { surveyAnswers: [{ answer: 'Good' }] } },
    kept: [submissions.surveys, [{ surveyAnswers: [{ answer: 'Good' }] }]],
  },
  retrieveNotificationFromSequence: {
    args: { pushKey: 'phone', sequence: 0, module: buildInfo.module },
    answer: [{ id: message.id, sequence: 1, type: 'STOP', action: 'UPDATE', ...filled('content') }],
  },
  retrieveNotificationMessages: {
    args: { notifications: [message.id] },
    answer: [{ id: message.id, type: 'STOP', ...filled('action content') }],
  },
  ackNotificationMessages: {
    args: { notifications: [message.id] },
    kept: [message, filled('acknowledged')],
  },

  // the end of the day
  arriveDestination: {
    args: {
      routeId,
      actualArrival: LATER,
      isMobileDocumentsEnabled: true,
      stocks: [{ snapshotDate: LATER, routeStockSnapshotItems: [{ sku: { id: sku.id }, size1: 2 }] }],
    },
    kept: [route, { status: 'ARRIVED_ORIGIN', actualArrival: LATER, stocks: [{ snapshotDate: LATER }] }],
  },
  completeRoute: {
    args: { routeId, actualComplete: LATER, amountReceived: 5000 },
    kept: [route, { status: 'COMPLETED', actualComplete: LATER, amountReceived: 5000 }],
  },
  reopenRoute: { args: { routeId }, kept: [route, { status: 'DEPARTED_ORIGIN' }] },
  createTrailviewRoute: {
    args: { actualStart: NOW, origin: position, driverId: lucia.id, equipmentId: truck.id },
    answer: { [newRoute]: { route: { id: newRoute, status: 'DEPARTED_ORIGIN', fromTrailview: true } } },
  },
  logout: { args: {} },
}

/** As much of a list as is expected. */
const startOf = (answer: unknown, expected: unknown) =>
  Array.isArray(answer) && Array.isArray(expected) ? answer.slice(0, expected.length) : answer

/** The server takes them for another call, which sends the same. */
const SAME_REQUEST: ReadonlySet<string> = new Set(['departStopOnBulkArrive', 'uploadPhotoForNewerServers'])

test.each(Object.entries(examples))('%s', async (name, { args, answer, kept }: Example<ApiCallName>) => {
  const before = simulator.requests.length
  const result = await callServer(name as ApiCallName, args as never, { address: url, headers: {} })
  const { reason } = simulator.requests.at(-1) ?? {}
  if (!('data' in result)) throw new Error(`${result.error.status}: ${reason}`)
  const calls = simulator.requests.slice(before).map(({ call }) => call)
  if (!SAME_REQUEST.has(name)) expect(calls).toContain(name)
  if (answer !== undefined) expect({ answer: startOf(result.data, answer) }).toMatchObject({ answer })
  if (kept) expect({ kept: kept[0] }).toMatchObject({ kept: kept[1] })
})
