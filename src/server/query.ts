/** A restriction of a query. `attr` is the path of a field, through related records too. */
export type Condition =
  | { readonly attr: string; readonly eq: Value; readonly matchMode?: 'ANYWHERE' | 'EXACT' }
  | { readonly attr: string; readonly neq: Value }
  | { readonly attr: string; readonly gt: Value }
  | { readonly attr: string; readonly in: readonly Value[] }
  | { readonly attr: string; readonly isNull: boolean }
  | { readonly and: readonly Condition[] }
  | { readonly or: readonly Condition[] }

type Value = string | number | boolean

export interface QueryBody {
  readonly criteriaChain?: readonly Condition[]
  readonly sort?: readonly { readonly attr: string; readonly type: 'ASC' | 'DESC' }[]
}

/** All conditions must hold; without any, everything is found. */
export const where = (...conditions: readonly Condition[]): QueryBody => ({
  criteriaChain: [{ and: conditions }],
})

export const whereAny = (...conditions: readonly Condition[]): QueryBody => ({
  criteriaChain: [{ or: conditions }],
})

export const ascending = (attr: string) => ({ attr, type: 'ASC' }) as const
export const descending = (attr: string) => ({ attr, type: 'DESC' }) as const

/**
 * The criteria text of a query: the fields that the answer shall hold, and at most how many records. "*" stands
 * for all plain fields of a record.
 */
export const createFilters = (filters: readonly string[], maxResults?: number): string =>
  JSON.stringify({ filters, ...(maxResults && { firstResult: 0, maxResults }) })

const withPrefix = (prefix: string, ...groups: readonly (readonly string[] | false | undefined)[]) =>
  groups.flatMap(group => group || []).map(field => prefix + field)

const LOCATION = [
  'id',
  'description',
  'district',
  'phone1',
  'phone2',
  'addressLine1',
  'addressLine2',
  'zipCode',
  'city',
  'state',
  'country',
  'id',
  'key',
  'latitude',
  'longitude',
  'description',
  'deliveryInstructions',
  'locationType.id',
  'locationType.key',
  'locationType.description',
  'locationType.showOnMobileCreate',
  'accountType.id',
  'accountType.key',
  'accountType.description',
  'accountType.color',
  'email',
]
const CONSIGNEES = ['consignees.id', 'consignees.name', 'consignees.jobTitle']
const TIME_WINDOW = [
  'id',
  'tw1Open',
  'tw1Close',
  'tw2Open',
  'tw2Close',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
]
const TIME_WINDOWS = [
  ...withPrefix('locationOverrideTimeWindows.', TIME_WINDOW),
  'timeWindowType.id',
  'timeWindowType.enabled',
  ...withPrefix('timeWindowType.timeWindowTypeDays.', TIME_WINDOW),
]
const ORGANIZATION = ['organization.id', 'organization.key']

interface LocationParts {
  readonly withConsignees?: boolean
  readonly withTimeWindows?: boolean
  readonly withOrganization?: boolean
  readonly withTaxAndCredit?: boolean
}

/** The prefix, such as "location.", asks for the fields of a related record. */
export const generateLocationFilters = (prefix = '', parts: LocationParts = {}): readonly string[] =>
  withPrefix(
    prefix,
    LOCATION,
    parts.withConsignees && CONSIGNEES,
    parts.withTimeWindows && TIME_WINDOWS,
    parts.withOrganization && ORGANIZATION,
    parts.withTaxAndCredit && ['appliedTax', 'creditLimit'],
  )

const SKU = ['id', 'key', 'description', 'brand', ...ORGANIZATION]
const UNITS = [
  'baseUnit.*',
  'secondaryUnit.*',
  'tertiaryUnit.*',
  'secondaryQty',
  'secondaryCompound',
  'secondaryCompoundQty',
  'skuType.id',
  'skuType.key',
]

interface SkuParts {
  readonly withUnits?: boolean
  readonly withSkuGroup?: boolean
}

export const generateSkuFilters = (prefix = '', parts: SkuParts = {}): readonly string[] =>
  withPrefix(prefix, SKU, parts.withUnits && UNITS, parts.withSkuGroup && ['skuGroup.*'])

const SIZES = ['actualSize', 'plannedSize', 'actualPickupSize', 'damagedSize', 'plannedPickupSize'].flatMap(
  kind => [`${kind}1`, `${kind}2`, `${kind}3`],
)
const SIZE_ALIAS_CONFIGS = ['size1AliasConfig.*', 'size2AliasConfig.*', 'size3AliasConfig.*']

export const generateSizesFilters = (
  prefix = '',
  { withAliasConfig = false }: { readonly withAliasConfig?: boolean } = {},
): readonly string[] => withPrefix(prefix, SIZES, withAliasConfig && SIZE_ALIAS_CONFIGS)

/** Of a stop: other drivers' visits to its location. */
export const ETA_LISTENER_FILTERS: readonly string[] = withPrefix('stopEtaListeners.', [
  'id',
  'actualArrival',
  'actualDeparture',
  'actualCancel',
  'actualService',
  'plannedArrival',
  'cancelCode.id',
  'undeliverableCode.id',
  'projectedArrival',
  'location.id',
  'location.key',
  'route.id',
  'route.driverAssignments.id',
  'route.driverAssignments.driver.id',
  'route.driverAssignments.driver.name',
  'route.organization.id',
  'route.organization.description',
])
