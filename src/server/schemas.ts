import { isRecord, type PlainRecord } from '../util/record'
import type {
  AccountTypeRecord,
  ConsignedSkuRecord,
  ConsigneeRecord,
  DriverAssignmentRecord,
  DriverPendingBalanceRecord,
  DriverRecord,
  HelperAssignmentRecord,
  HolderMaterialRecord,
  Id,
  LineItemRecord,
  LocationPendingPaymentRecord,
  LocationRecord,
  LocationTypeRecord,
  ManifestRecord,
  OrderRecord,
  OrganizationRecord,
  PaymentMethodRecord,
  RouteRecord,
  SizeAliasRecord,
  SkuRecord,
  SkuSizeConversionRecord,
  StopDocumentRecord,
  StopEtaListenerRecord,
  StopRecord,
  StopTypeRecord,
  Table,
  TimeWindowRecord,
  TransportRecord,
  TruckMaterialRecord,
} from './records'

/** What the server sends nested, by the table in which it's kept. */
interface NestedRecords {
  organizations: OrganizationRecord
  skus: SkuRecord
  sizeAliases: SizeAliasRecord
  lineItems: LineItemRecord
  orders: OrderRecord
  locationTypes: LocationTypeRecord
  accountTypes: AccountTypeRecord
  consignees: ConsigneeRecord
  locationOverrideTimeWindows: TimeWindowRecord
  timeWindows: TimeWindowRecord
  locations: LocationRecord
  transports: TransportRecord
  stopDocuments: StopDocumentRecord
  stopTypes: StopTypeRecord
  drivers: DriverRecord
  driverAssignments: DriverAssignmentRecord
  stopEtaListeners: StopEtaListenerRecord
  stops: StopRecord
  locationPendingPayments: LocationPendingPaymentRecord
  driverPendingBalances: DriverPendingBalanceRecord
  additionalMaterials: TruckMaterialRecord
  holderMaterials: HolderMaterialRecord
  consignedSkus: ConsignedSkuRecord
  manifests: ManifestRecord
  notLoadedSkus: TruckMaterialRecord
  helperAssignments: HelperAssignmentRecord
  routes: RouteRecord
  paymentMethods: PaymentMethodRecord
  skuSizeConversions: SkuSizeConversionRecord
}

export type TableName = keyof NestedRecords

/**
 * Where a field leads: to a record of a table, to several (in brackets), to one whose table belongs to another
 * answer ('id'), or into a record that stays where it is and has relations of its own.
 */
type Relation = TableName | readonly [TableName] | 'id' | Relations
type Relations = { readonly [field: string]: Relation }

const sizeAliasConfigs = {
  size1AliasConfig: 'sizeAliases',
  size2AliasConfig: 'sizeAliases',
  size3AliasConfig: 'sizeAliases',
} as const

const sizeAliases = {
  size1Alias: 'sizeAliases',
  size2Alias: 'sizeAliases',
  size3Alias: 'sizeAliases',
} as const

/** The relations between the tables. Where the server names a record twice, the field listed later wins. */
export const RELATIONS = {
  organizations: {},
  skus: { organization: 'organizations' },
  sizeAliases: {},
  lineItems: { sku: 'skus', ...sizeAliasConfigs },
  orders: { lineItems: ['lineItems'], paymentMethod: 'id', ...sizeAliasConfigs },
  locationTypes: {},
  accountTypes: {},
  consignees: {},
  locationOverrideTimeWindows: {},
  timeWindows: {},
  locations: {
    organization: 'organizations',
    locationType: 'locationTypes',
    accountType: 'accountTypes',
    timeWindowType: { timeWindowTypeDays: ['timeWindows'] },
    locationOverrideTimeWindows: ['locationOverrideTimeWindows'],
    consignees: ['consignees'],
  },
  transports: {},
  stopDocuments: {},
  stopTypes: {},
  drivers: { organization: 'organizations', organizations: ['organizations'] },
  driverAssignments: { driver: 'drivers' },
  stopEtaListeners: { route: 'routes', location: 'locations' },
  stops: {
    orders: ['orders'],
    stopDocuments: ['stopDocuments'],
    transport: 'transports',
    location: 'locations',
    stopType: 'stopTypes',
    stopEtaListeners: ['stopEtaListeners'],
    ...sizeAliasConfigs,
  },
  locationPendingPayments: { location: 'locations' },
  driverPendingBalances: { driver: 'drivers' },
  additionalMaterials: { sku: 'skus', transport: 'transports', sizeAlias: 'sizeAliases' },
  holderMaterials: { sku: 'skus', transport: 'transports', ...sizeAliases },
  consignedSkus: { location: 'locations', sku: 'skus', ...sizeAliases },
  manifests: { sku: 'skus', transport: 'transports', ...sizeAliases },
  notLoadedSkus: { sku: 'skus', sizeAlias: 'sizeAliases', transport: 'transports' },
  helperAssignments: { helper: 'drivers' },
  routes: {
    stops: ['stops'],
    locationPendingPayments: ['locationPendingPayments'],
    driverPendingBalances: ['driverPendingBalances'],
    additionalMaterials: ['additionalMaterials'],
    consignedSkus: ['consignedSkus'],
    holderMaterials: ['holderMaterials'],
    organization: 'organizations',
    driverAssignments: ['driverAssignments'],
    manifests: ['manifests'],
    ...sizeAliasConfigs,
    origin: 'locations',
    destination: 'locations',
    helperAssignments: ['helperAssignments'],
    notLoadedSkus: ['notLoadedSkus'],
  },
  paymentMethods: { paymentMethodsTo: ['paymentMethods'] },
  skuSizeConversions: {
    sku: 'skus',
    sizeAlias: 'sizeAliases',
    skuChild: 'skus',
    parentSkuSizeAlias: 'sizeAliases',
  },
} as const satisfies {
  readonly [Name in TableName]: { readonly [Field in keyof NestedRecords[Name]]?: Relation }
}

/** What a record learns from the record in which it was nested. */
interface InheritedFields {
  lineItems: { readonly orderId?: Id; readonly orderClassId?: Id; readonly orderNumber?: string }
  orders: { readonly stopId?: Id }
  consignees: { readonly locations?: readonly Id[] }
  locationOverrideTimeWindows: { readonly locations?: readonly Id[] }
  /** The assignment through which a driver is a helper on this route. */
  drivers: { readonly helperAssignment?: Id }
  /** Set on the routes of other drivers, which share the table with the loaded one. */
  routes: { readonly etaRoute?: true }
}

const listedBy = ({ id }: Partial<LocationRecord>) => ({ locations: id ? [id] : [] })

const inheritedFields: {
  readonly [Name in keyof InheritedFields]: (parent: PlainRecord) => InheritedFields[Name]
} = {
  lineItems: (order: Partial<OrderRecord>) => ({
    orderId: order.id,
    orderClassId: order.orderClass?.id,
    orderNumber: order.number,
  }),
  orders: (stop: Partial<StopRecord>) => ({ stopId: stop.id }),
  consignees: listedBy,
  locationOverrideTimeWindows: listedBy,
  drivers: (parent: Partial<HelperAssignmentRecord>) => ({
    helperAssignment: parent.helper ? parent.id : undefined,
  }),
  routes: () => ({ etaRoute: true }),
}

type Related<Value, To> = To extends string
  ? Id
  : To extends readonly unknown[]
    ? readonly Id[]
    : Flat<NonNullable<Value>, To>

type Flat<Nested, Relations> = {
  readonly [Field in keyof Nested]: Field extends keyof Relations
    ? Related<Nested[Field], Relations[Field]>
    : Nested[Field]
}

/** A record as it's kept in a table: its relations are ids. */
export type Entity<Name extends TableName> = Flat<NestedRecords[Name], (typeof RELATIONS)[Name]> &
  (Name extends keyof InheritedFields ? InheritedFields[Name] : unknown)

type EntityTables = { readonly [Name in TableName]: Table<Entity<Name>> }

/** The tables that the answer has records for, and the id of what was asked for, or the ids. */
export interface Normalized<Result = Id | undefined> {
  readonly entities: Partial<EntityTables>
  readonly result: Result
}

/**
 * Puts nested records into tables. Children go before their parents, and a record that comes again is laid over
 * the one before. What has no id can't be found again, so it's left out.
 */
function normalize<Name extends TableName>(name: Name, records: readonly NestedRecords[Name][]) {
  const entities: { [table: string]: { [id: string]: MutableRecord } } = {}

  /** Gives the id under which the record is found. */
  function file(table: TableName, record: PlainRecord, parent?: PlainRecord): Id | undefined {
    const entity = relate(record, RELATIONS[table])
    if (parent && table in inheritedFields) {
      const inherited: PlainRecord = inheritedFields[table as keyof InheritedFields](parent)
      for (const field in inherited) if (inherited[field] !== undefined) entity[field] = inherited[field]
    }
    const id = (record.id ?? undefined) as Id | undefined
    if (id === undefined) return undefined
    // Other apps name records too: by an id like "__proto__" every object of the app would be changed.
    entities[table] ??= Object.create(null) as { [id: string]: MutableRecord }
    const earlier = entities[table][id]
    if (earlier) layOver(earlier, entity)
    else entities[table][id] = entity
    return id
  }

  const fileAll = (table: TableName, children: readonly unknown[], parent: PlainRecord) =>
    children
      .map(child => (isRecord(child) ? file(table, child, parent) : child))
      .filter(id => id !== undefined)

  /** A copy with ids in place of the related records. Ids that were there already stay. */
  function relate(record: PlainRecord, relations: Relations): MutableRecord {
    const flat: MutableRecord = { ...record }
    for (const field in relations) {
      const to = relations[field]
      const value = record[field]
      if (Array.isArray(value) && Array.isArray(to)) {
        flat[field] = fileAll(to[0], value, record)
      } else if (isRecord(value)) {
        if (to === 'id') flat[field] = value.id
        else if (typeof to === 'string') flat[field] = file(to, value, record)
        else if (isRecord(to)) flat[field] = relate(value, to)
      }
    }
    return flat
  }

  const result = records.map(record => file(name, record as unknown as PlainRecord))
  return { entities: entities as unknown as Partial<EntityTables>, result }
}

type MutableRecord = { [field: string]: unknown }

/** What some servers send where they weren't asked: an empty list, or no more of a record than its id. */
const isBare = (value: unknown) =>
  typeof value === 'object' && value !== null && Object.keys(value).every(field => field === 'id')

/** What comes again is most often the same, and to compare is faster than to write. */
function layOver(earlier: MutableRecord, record: PlainRecord) {
  const later = withAllLocations(earlier, record)
  for (const field in later) {
    const value = later[field]
    if (earlier[field] !== value && !(earlier[field] && isBare(value))) earlier[field] = value
  }
}

/** Consignees and time windows of several locations belong to each of them. */
const withAllLocations = (earlier: PlainRecord, later: PlainRecord): PlainRecord =>
  Array.isArray(earlier.locations) && Array.isArray(later.locations)
    ? { ...later, locations: [...new Set([...earlier.locations, ...later.locations])] }
    : later

const one =
  <Name extends TableName>(name: Name) =>
  (record?: NestedRecords[Name]): Normalized => {
    const { entities, result } = normalize(name, record ? [record] : [])
    return { entities, result: result[0] }
  }

const several =
  <Name extends TableName>(name: Name) =>
  (records: readonly NestedRecords[Name][] = []): Normalized<readonly Id[]> => {
    const { entities, result } = normalize(name, records)
    return { entities, result: result.filter(id => id !== undefined) }
  }

export const normalizeRoute = one('routes')
export const normalizeStop = one('stops')
export const normalizeOrder = one('orders')
export const normalizeOrders = several('orders')
export const normalizeDrivers = several('drivers')
export const normalizePaymentMethods = several('paymentMethods')
export const normalizeSkuSizeConversions = several('skuSizeConversions')
