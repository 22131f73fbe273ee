import type { Data, Id, Lookups, SizeAlias, Time } from '../records'
import { billingRules, mobileDocuments } from './documents'
import { LANGUAGES, serverTexts } from './texts'

/** Ids of a kind follow one another, so that an id invented on a phone meets a record of another route. */
function createIds(): (kind: string) => Id {
  const last = new Map<string, Id>()
  return kind => {
    const id = (last.get(kind) ?? (last.size + 1) * 100_000) + 1
    last.set(kind, id)
    return id
  }
}

const WEEK = { monday: true, tuesday: true, wednesday: true, thursday: true, friday: true }

function createLookups(nextId: Data['nextId'], now: Time): Lookups {
  /** The same fields with an id in front. */
  const numbered = <Fields extends object>(kind: string, ...records: readonly Fields[]) =>
    records.map(fields => ({ id: nextId(kind), ...fields }))
  const named = (kind: string, records: Readonly<Record<string, string>>) =>
    numbered(kind, ...Object.entries(records).map(([key, description]) => ({ key, description })))

  const SizeAlias: SizeAlias[] = numbered(
    'sizeAlias',
    { key: 'CS', description: 'Case', icon: 'vl-box', preferredSize: 1 },
    { key: 'UN', description: 'Unit', icon: 'vl-bottle', preferredSize: 2 },
    { key: 'PL', description: 'Pallet', icon: 'vl-forklift-box', preferredSize: 3 },
  )
  const [size1AliasConfig, size2AliasConfig, size3AliasConfig] = SizeAlias
  const OrderClass = numbered(
    'orderClass',
    { key: 'SALE', description: 'Sale', allowNewOrder: true, pickup: false, allDamaged: false },
    {
      key: 'RETURN',
      description: 'Returnable packaging',
      allowNewOrder: true,
      pickup: true,
      allDamaged: false,
    },
    { key: 'BROKEN', description: 'Broken goods', allowNewOrder: false, pickup: true, allDamaged: true },
  )
  const [sale, packaging] = OrderClass
  const SkuType = named('skuType', { BEV: 'Beverages', RET: 'Returnable packaging' })
  const [beverages, returnables] = SkuType
  const LocationType = named('locationType', {
    BAR: 'Bar or restaurant',
    SHOP: 'Shop',
    SUPER: 'Supermarket',
    OWN: 'Own place',
  }).map(type => ({ ...type, enabled: true, showOnMobileCreate: type.key !== 'OWN' }))
  const [hoursOfServiceType] = numbered('hoursOfServiceType', {
    key: 'CITY',
    description: 'City distribution',
    allowBreakAppointment: true,
    allowLunchAppointment: true,
    allowWaitAppointment: true,
    breakTimeDurationMinutes: 15,
    breakTimeThresholdMinutes: 240,
    lunchTimeDurationMinutes: 30,
    lunchTimeThresholdMinutes: 330,
    forceBreakTime: false,
    forceLunchTime: false,
    inferDriveTimeBasedRouteActions: false,
  })
  const I18NLocale = numbered('locale', ...LANGUAGES)

  return {
    SizeAlias,
    OrderClass,
    SkuType,
    LocationType,
    I18NLocale,
    Organization: named('organization', { MVD: 'Montevideo', PDE: 'Punta del Este' }),
    AccountType: [
      ...numbered('accountType', { key: 'A', description: 'Key account', color: '#b7791f' }),
      ...numbered('accountType', { key: 'B', description: 'Regular', color: '#2b6cb0' }),
    ],
    TimeWindowType: named('timeWindowType', { MORNING: 'Mornings', DAY: 'All day' }),
    ServiceTimeType: named('serviceTimeType', { SHORT: '10 minutes', LONG: '30 minutes' }),
    StopType: numbered(
      'stopType',
      {
        key: 'DELIVERY',
        description: 'Delivery',
        type: 'DELIVERY',
        locationRequired: true,
        visibleToDriver: true,
      },
      {
        key: 'VISIT',
        description: 'Sales visit',
        type: 'VISIT',
        locationRequired: true,
        visibleToDriver: true,
      },
      { key: 'DEPOT', description: 'Depot', type: 'DEPOT', locationRequired: false, visibleToDriver: false },
      {
        key: 'BREAK',
        description: 'Break',
        type: 'PAID_BREAK',
        locationRequired: false,
        visibleToDriver: true,
      },
      {
        key: 'BILLING',
        description: 'Self-billing',
        type: 'CARGO_BILLING',
        locationRequired: false,
        visibleToDriver: false,
      },
    ),
    Bank: named('bank', { BRP: 'Banco del Río', CUY: 'Caja Uruguay', SUR: 'Banco Sur' }),
    GlobalConfiguration: numbered('globalConfiguration', {
      size1AliasConfig,
      size2AliasConfig,
      size3AliasConfig,
      authConfigId: 1,
      allowChatBetweenDrivers: false,
    }),
    DeliverySkuAvailability: numbered('deliverySkuAvailability', {
      allowCancelledReturned: true,
      allowRouteChildSku: false,
      allowAdditionalMaterial: true,
    }),
    HoursOfServiceType: [hoursOfServiceType!],
    HoursOfServiceTypeDays: numbered(
      'hoursOfServiceTypeDays',
      { hoursOfServiceType, maxDutyMinutes: 600, ...WEEK, saturday: false, sunday: false },
      { hoursOfServiceType, maxDutyMinutes: 360, saturday: true, sunday: true },
    ),
    AllowedSkuType: numbered(
      'allowedSkuType',
      { skuType: beverages, orderClass: sale },
      { skuType: returnables, orderClass: packaging },
    ),
    AllowedLocationType: numbered(
      'allowedLocationType',
      ...LocationType.flatMap(locationType => [
        { locationType, orderClass: sale },
        { locationType, orderClass: packaging },
      ]),
    ),
    CancelCode: named('cancelCode', {
      CLOSED: 'Customer closed today',
      ORDERED_TWICE: 'Ordered twice',
      ROAD: 'Road closed',
    }).map(reason => ({ ...reason, enabled: true })),
    UndeliverableCode: numbered(
      'undeliverableCode',
      { key: 'NOBODY', description: 'Nobody there', type: 'B', enabled: true },
      { key: 'NO_MONEY', description: 'No money to pay', type: 'U', enabled: true },
      { key: 'LATER', description: 'Customer wants it later', type: 'L', enabled: true },
      { key: 'OLD', description: 'No longer used', type: 'B', enabled: false },
    ),
    ReasonCode: numbered(
      'reasonCode',
      { key: 'TOO_MUCH', description: 'Ordered too much', reasonCodeType: 'D', delivery: true, shorts: true },
      {
        key: 'BROKEN',
        description: 'Broken',
        reasonCodeType: 'D',
        delivery: true,
        shorts: true,
        damaged: true,
      },
      { key: 'EXTRA', description: 'Wants more', reasonCodeType: 'D', delivery: true, over: true },
      { key: 'NOT_READY', description: 'Empties not ready', reasonCodeType: 'D', pickup: true, shorts: true },
      { key: 'LOST', description: 'Missing from the load', reasonCodeType: 'L', shorts: true },
      { key: 'FOUND', description: 'Too much in the load', reasonCodeType: 'L', over: true },
      { key: 'NO_SIGN', description: 'Customer will not sign', reasonCodeType: 'S', signature: true },
    ).map(reason => ({ ...reason, enabled: true })),
    DelayType: numbered(
      'delayType',
      { description: 'Traffic', routeDelay: true, stopDelay: true, enabled: true },
      { description: 'Late loading', routeDelay: true, stopDelay: false, enabled: true },
      { description: 'Long wait at the customer before', routeDelay: false, stopDelay: true, enabled: true },
    ),
    BillingAppliedRule: numbered('billingRule', ...billingRules()),
    MobileDocument: numbered('mobileDocument', ...mobileDocuments()),
    I18NResource: numbered('text', ...serverTexts(I18NLocale, now)),
  }
}

/** A company with all its settings and nobody in it. */
export function createOffice(now: Time): Data {
  const nextId = createIds()
  const lookups = createLookups(nextId, now)
  return {
    nextId,
    lookups,
    userConfiguration: {
      detailLevel: 'LINEITEM',
      routeListCriteria: 'DRIVER',
      defaultHoursOfServiceType: lookups.HoursOfServiceType?.[0],
      startHosOnStartRoute: true,
      finishHosOnCompleteRoute: false,
      askEndJourneyInCompleteRoute: false,
      simplifiedVlDriverWorkflow: false,
      driverMustDoStartService: false,
      confirmDeliveriesBeforeDepart: false,
      mandatorySignature: false,
      customersCanRateDelivery: true,
      allowShort: true,
      allowOver: true,
      allowDamaged: true,
      mandatoryReasonForShort: true,
      mandatoryReasonForOver: false,
      mandatoryReasonForDamaged: false,
      mandatoryReasonForDelivery: false,
      mandatoryReasonForPickup: false,
      packagingLoanEnabled: true,
      driverCanViewAndReceivePayment: true,
      allowCustomerPartialPayment: true,
      allowMultiplePaymentMethods: true,
      allowDocumentsByDriver: false,
      enableDriverReorderStops: true,
      enableVLDriverNextStop: false,
      driverCanAddNewStops: true,
      driverCanReopenRoute: true,
      downloadLocationOffline: true,
      displayTrackingInfo: true,
      pushNotificationEnabled: true,
      routeStartAskDelayGreaterThan: 0,
      routeEndAskDelayGreaterThan: 0,
      stopAskDelayGreaterThan: 0,
      gpsPingInterval: 60,
      distanceMetersToGetPosition: 100,
      accuracyMetersToIgnorePosition: 200,
      minutesToSyncChatMessages: 5,
    },
    approvalConfiguration: {},
    nodeConfiguration: {},
    appVersion: {},
    users: [],
    drivers: [],
    equipment: [],
    locations: [],
    skus: [],
    skuPrices: [],
    skuSizeConversions: [],
    paymentMethods: [],
    routes: [],
    surveys: [],
    hosEvents: [],
    mileage: [],
    approvalRequests: [],
    devices: [],
    notifications: [],
    lastSequences: {},
    submissions: { surveys: [], photos: [], emails: [], delays: [] },
  }
}
