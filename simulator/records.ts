/** What the office keeps. The answers are cut out of these records, so they hold everything at full depth. */

export type Id = number
/** ISO 8601 in UTC. */
export type Time = string

export interface Ref {
  id: Id
}

export interface Named extends Ref {
  key: string
  description: string
}

/** A field that the customer's office defined. */
export interface Udf extends Ref {
  key: string
  value: string
}

/** Quantities are counted in up to three units at once, each in its own slot. */
type Slot = 1 | 2 | 3
export type SizeKind = 'plannedSize' | 'plannedPickupSize' | 'actualSize' | 'actualPickupSize' | 'damagedSize'
export type SizeField = `${SizeKind}${Slot}`
export type Sizes = { [Field in SizeField]?: number }

export interface SizeAlias extends Named {
  icon: string
  /** The slot in which this unit is counted. */
  preferredSize: Slot
  sizeDecimalPlaces?: number
}
export type AliasConfigs = { [Field in `size${Slot}AliasConfig`]?: SizeAlias }
export type Aliases = { [Field in `size${Slot}Alias`]?: SizeAlias }

export type Weekdays = Partial<
  Record<'monday' | 'tuesday' | 'wednesday' | 'thursday' | 'friday' | 'saturday' | 'sunday', boolean>
>

export interface User {
  login: string
  password: string
  isExpired?: boolean
}

export interface Driver extends Ref {
  login: string
  name: string
  /** Also the key of the driver's own location. */
  key: string
  organization: Named
  driverType: 'DRIVER' | 'HELPER'
  trailview: boolean
  unitSystem: 'METRIC' | 'IMPERIAL'
  udfs: Udf[]
}

export interface Equipment extends Named {
  enabled: boolean
  organization: Named
  gpsUnitId?: string
  gpsProvider?: Ref
}

export interface Sku extends Named {
  brand: string
  organization: Named
  baseUnit?: SizeAlias
  secondaryUnit?: SizeAlias
  tertiaryUnit?: SizeAlias
  /** How many base units one secondary unit holds. */
  secondaryQty?: number
  /** The packaging of a secondary unit, a SKU of its own. */
  secondaryCompound?: Sku
  secondaryCompoundQty?: number
  skuType?: Named
  skuGroup?: Named
  alternativeKey?: string
}

export interface SkuPrice extends Ref {
  sku: Sku
  organization: Named
  /** Of one package, without the tax. */
  price: number
  /** In percent. */
  appliedTax: number
  tax: number
}

export interface SkuSizeConversion extends Ref {
  sku: Sku
  skuChild: Sku
  sizeAlias: SizeAlias
  parentSkuSizeAlias: SizeAlias
  qty: number
}

interface TimeWindow extends Ref, Weekdays {
  tw1Open?: string
  tw1Close?: string
  tw2Open?: string
  tw2Close?: string
}

export interface Consignee extends Ref {
  name: string
  jobTitle?: string
}

export interface LocationType extends Named {
  showOnMobileCreate?: boolean
}

export interface AccountType extends Named {
  color?: string
}

export interface Location extends Named {
  addressLine1: string
  addressLine2?: string
  district?: string
  zipCode?: string
  city: string
  state?: string
  country: string
  phone1?: string
  phone2?: string
  email?: string
  latitude: number
  longitude: number
  deliveryInstructions?: string
  organization: Named
  locationType?: LocationType
  accountType?: AccountType
  consignees: Consignee[]
  timeWindowType?: Ref & { enabled: boolean; timeWindowTypeDays: TimeWindow[] }
  locationOverrideTimeWindows: TimeWindow[]
  legalName?: string
  taxID?: string
  taxType?: string
  appliedTax?: number
  creditLimit?: number
  locationPaymentMethods: (Ref & { limit?: number; paymentMethod: Ref })[]
}

export interface PaymentMethod extends Named {
  /** "1": one document number; "2": a bank check. */
  askPaymentDocument?: string
  documentSize?: number
  documentMask?: string
  /** How far ahead a check may be due. */
  numberOfDays?: number
  allowPendingPayment: boolean
  paymentMethodsTo?: PaymentMethod[]
}

export interface LineItem extends Ref, Sizes, AliasConfigs {
  key: string
  /** The customer's own reference. */
  lineItemID: string
  sku: Sku
  unitPrice?: number
  totalPrice?: number
  unitTaxSize1?: number
  allowShort?: boolean
  disregardInStock?: boolean
  bonusKey?: string
  boxKey?: string
  udfs: Udf[]
  shortReasonCode?: Ref
  overReasonCode?: Ref
}

export interface OrderInvoice extends Ref {
  order: Ref
  printedFormId?: string
  generatedFormId?: string
  totalValue?: number
  orderInvoiceSource?: string
  delivered?: boolean
}

export interface OrderPayment {
  id?: Id
  sequence?: number
  amount?: number
  documentKey?: string
  dueDate?: string
  bank?: Partial<Named>
  paymentMethod?: Partial<PaymentMethod>
}

export interface OrderClass extends Named {
  allowNewOrder: boolean
  pickup: boolean
  /** Whatever is delivered of such an order counts as damaged. */
  allDamaged: boolean
}

export interface Order extends Ref, Sizes, AliasConfigs {
  key: string
  number: string
  description?: string
  lineItems: LineItem[]
  paymentMethod?: PaymentMethod
  orderClass?: OrderClass
  orderInvoices: OrderInvoice[]
  orderPayments: OrderPayment[]
  allowShort?: boolean
  newOrder?: boolean
  specialInstructions?: string
  shortReasonCode?: Ref
  overReasonCode?: Ref
}

export interface StopDocument extends Ref {
  /** What only lies in the truck has none. */
  documentNumber?: string
  documentDescription: string
  delivered?: boolean
}

/** Another driver's visit to a location of the route. */
interface StopEtaListener extends Ref {
  location: Location
  route: Ref & { organization: Named; driverAssignments: (Ref & { driver: Driver })[] }
  plannedArrival: Time
  projectedArrival?: Time
}

export interface Transport extends Ref {
  key: string
  date: string
}

export interface StopType extends Named {
  type: string
  locationRequired: boolean
  visibleToDriver: boolean
}

export interface Signature {
  name?: string
  rating?: number
  comment?: string
  hashCode?: string
  file: StoredFile
}

export interface StoredFile {
  name: string
  type: string
  /** The whole file as a data URL. */
  content: string
}

export interface Stop extends Ref, Sizes, AliasConfigs {
  key: string
  /** Missing only at stops that are no visit. */
  location?: Location
  stopType: StopType
  transport?: Transport
  orders: Order[]
  stopDocuments: StopDocument[]
  stopEtaListeners: StopEtaListener[]
  plannedSequenceNum: number
  /** In the order in which the stops were finished. */
  actualSequenceNum?: number
  plannedArrival?: Time
  plannedDeparture?: Time
  projectedArrival?: Time
  projectedDeparture?: Time
  actualArrival?: Time
  actualService?: Time
  /** Set as soon as the stop is finished, in whatever way. */
  actualDeparture?: Time
  instructions?: string
  bulkArriveGroup?: number
  cancelCode?: Ref
  undeliverableCode?: Ref
  redeliveryStop?: Ref
  signatureReasonCode?: Ref
  canceled?: boolean
  returned?: boolean
  redelivered?: boolean
  suggestedTimeWindowOpen?: string
  signature?: Signature
  /** Where the driver was at each event, as the phone named the fields. */
  positions: Record<string, unknown>[]
  udfs: Udf[]
}

interface TruckMaterial extends Ref {
  sku: Sku
  transport?: Transport
  sizeAlias: SizeAlias
  quantity: number
}

export interface HolderMaterial extends Ref, Aliases {
  sku: Sku
  transport?: Transport
  size1Quantity?: number
  size2Quantity?: number
  size3Quantity?: number
}

export interface Manifest extends Ref, Aliases {
  sku: Sku
  transport?: Transport
  size1?: number
  size2?: number
  size3?: number
  udfs: Udf[]
}

export interface ConsignedSku extends Ref, Sizes, Aliases {
  location: Location
  sku: Sku
  amount?: number
  amountReceived?: number
  dateConsigned: string
  newRouteConsignedSku?: boolean
}

export interface PendingPayment extends Ref {
  location: Location
  amount: number
  amountPayed?: number
  paymentMethod?: Ref
  paymentDocument?: string
  documentKey: string
  invoice: string
  remark: string
  saleDate: string
  dueDate: string
}

export type RouteStatus = 'NOT_STARTED' | 'STARTED' | 'DEPARTED_ORIGIN' | 'ARRIVED_ORIGIN' | 'COMPLETED'

export interface Route extends Named, Sizes, AliasConfigs {
  status: RouteStatus
  date: string
  organization: Named
  totalStops: number
  lastStopIsDestination: boolean
  plannedStart?: Time
  plannedDeparture?: Time
  plannedArrival?: Time
  plannedComplete?: Time
  actualStart?: Time
  actualDeparture?: Time
  actualArrival?: Time
  actualComplete?: Time
  /** In metres. */
  plannedDistance?: number
  actualDistance?: number
  origLatitude?: number
  origLongitude?: number
  destLatitude?: number
  destLongitude?: number
  origin?: Location
  destination?: Location
  stops: Stop[]
  driverAssignments: (Ref & { driver: Driver })[]
  equipmentAssignments: (Ref & { equipment: Equipment; principal: boolean })[]
  helperAssignments: (Ref & { helper: Driver })[]
  manifests: Manifest[]
  additionalMaterials: TruckMaterial[]
  holderMaterials: HolderMaterial[]
  notLoadedSkus: TruckMaterial[]
  consignedSkus: ConsignedSku[]
  locationPendingPayments: PendingPayment[]
  driverPendingBalances: (Ref & { driver: Driver; amount: number; description: string })[]
  /** What other apps on the phone added. */
  extraLineItems: (Ref & { sku?: Partial<Named> })[]
  /** On routes whose next stop the server suggests. */
  proactiveRouteOptConfig?: Ref
  proactiveRouteOptApplied?: boolean
  amountReceived?: number
  stocks?: unknown
}

export interface HosEvent extends Ref {
  driver: Ref
  eventType: string
  eventTime: Time
}

interface MileageLeg {
  routeKey: string
  departureTime: Time
  /** In metres. */
  distance: number
  departureLocationKey: string
  departureLocationDescription: string
  arrivalLocationKey: string
  arrivalLocationDescription: string
}

export interface ApprovalRequest extends Ref {
  action: string
  status: string
  /** In milliseconds, until `resumeDate`. */
  timePassed: number
  /** Since when the time runs on, or stands still. */
  resumeDate: Time
  stop?: Ref
  route?: Ref
  token?: string
}

/** A phone that was registered. */
export interface Device extends Ref {
  uniqueDeviceId?: string
}

export interface Notification extends Ref {
  pushKey: string
  /** Counts up per push key. */
  sequence: number
  type: string
  action: string
  /** JSON text; its `body.id` names what the message is about. */
  content: string
  /** When the phone said that it has dealt with it. */
  acknowledged?: Time
}

export interface Survey extends Ref {
  title: string
  description: string
  organization: Named
  userReleased?: Ref
  releasedDate?: Time
  surveyApplyRules: (Ref & { surveyType: string; jsonRule?: string })[]
  surveySections: (Ref & { key: string; title: string; sectionOrder: number; surveyQuestions: object[] })[]
}

/** What the driver handed in and the app never reads back. */
interface Submissions {
  surveys: unknown[]
  photos: { album: unknown; file?: StoredFile }[]
  emails: unknown[]
  delays: unknown[]
}

/** Lists that nothing changes, by the names that the queries give them. */
export interface Lookups {
  [entity: string]: readonly object[]
  AccountType: AccountType[]
  Bank: Named[]
  LocationType: LocationType[]
  OrderClass: OrderClass[]
  Organization: Named[]
  SizeAlias: SizeAlias[]
  StopType: StopType[]
}

export interface Data {
  /** Takes the next id of a kind of record. */
  nextId: (kind: string) => Id
  lookups: Lookups
  /** How the app works for the drivers. */
  userConfiguration: Record<string, unknown>
  approvalConfiguration: Record<string, unknown>
  /** Where the chat runs; empty where there is none. */
  nodeConfiguration: { hostname?: string; port?: number; protocol?: string }
  /** A newer version of the app; without an address there is none. */
  appVersion: { url?: string; checksum?: string }
  users: User[]
  drivers: Driver[]
  equipment: Equipment[]
  locations: Location[]
  skus: Sku[]
  skuPrices: SkuPrice[]
  skuSizeConversions: SkuSizeConversion[]
  paymentMethods: PaymentMethod[]
  routes: Route[]
  surveys: Survey[]
  hosEvents: HosEvent[]
  mileage: MileageLeg[]
  approvalRequests: ApprovalRequest[]
  devices: Device[]
  notifications: Notification[]
  /** The number of each phone's last message, by push key. */
  lastSequences: Record<string, number>
  submissions: Submissions
}
