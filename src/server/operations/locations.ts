import { asSent, byId, byKey, first } from '../answers'
import { path, post, query } from '../operation'
import { createFilters, generateLocationFilters, where, whereAny } from '../query'
import type { LocationRecord, Ref } from '../records'
import { BILLING_LOCATION } from './routePayload'

const LOCATION = generateLocationFilters('', {
  withConsignees: true,
  withTimeWindows: true,
  withOrganization: true,
})
/** All locations that a driver may ever go to. */
const OFFLINE_PAGE_SIZE = 18_000
const PAGE_SIZE = 101

interface Distances {
  readonly distanceInMeters?: number
  readonly distanceInMiles?: number
  readonly distanceInKilometers?: number
}

export interface LocationNear extends LocationRecord, Distances {}

/** A location as the driver describes it. */
export interface NewLocation {
  readonly key: string
  readonly organization: Ref
  readonly locationType: Ref
  readonly accountType?: Ref
  readonly timeWindowType?: Ref
  readonly serviceTimeType?: Ref
  readonly taxID?: string
  readonly description?: string
  readonly addressLine1?: string
  readonly addressLine2?: string
  readonly district?: string
  readonly zipCode?: string
  readonly city?: string
  readonly state?: string
  readonly country?: string
  readonly email?: string
  readonly phone1?: string
  readonly phone1Type?: string
  readonly phone2?: string
  readonly phone2Type?: string
  /** The letters of the days, joined by commas. */
  readonly deliveryDays?: string
}

export const locationOperations = {
  fetchLocationsNear: post(
    path`/Location/Near?criteria=${createFilters(LOCATION, PAGE_SIZE)}`,
    ({
      latitude,
      longitude,
      query,
    }: {
      readonly latitude: number
      readonly longitude: number
      readonly query?: string
    }) => ({ description: query, position: { latitude, longitude } }),
    (found?: readonly (Distances & { readonly location: LocationRecord })[]) =>
      byKey(
        found,
        ({ location }) => location?.id,
        ({ location, distanceInMeters, distanceInMiles, distanceInKilometers }): LocationNear => ({
          ...location,
          distanceInMeters,
          distanceInMiles,
          distanceInKilometers,
        }),
      ),
  ),
  fetchLocationsByDescription: query(
    'Location',
    createFilters(LOCATION, PAGE_SIZE),
    ({ query }: { readonly query: string }) =>
      whereAny(
        { attr: 'key', eq: query, matchMode: 'ANYWHERE' },
        { attr: 'description', eq: query, matchMode: 'ANYWHERE' },
      ),
    byId<LocationRecord>,
  ),
  /** Without a network nobody can be asked on what terms a customer buys. */
  fetchLocationsOffline: query(
    'Location',
    ({ billingRulesEnabled }: { readonly billingRulesEnabled?: boolean }) =>
      createFilters(
        billingRulesEnabled ? [...LOCATION, 'creditLimit', ...BILLING_LOCATION] : LOCATION,
        OFFLINE_PAGE_SIZE,
      ),
    {},
    byId<LocationRecord>,
  ),
  fetchLocationId: query(
    'Location',
    createFilters(['id']),
    ({ locationKey }: { readonly locationKey: string }) => where({ attr: 'key', eq: locationKey }),
    asSent<readonly Ref[] | undefined>,
  ),
  /** The driver's own location has the driver's key. */
  fetchDriverLocationByKey: query(
    'Location',
    createFilters([
      'id',
      'taxID',
      'taxType',
      'key',
      'addressLine1',
      'appliedTax',
      'creditLimit',
      'description',
    ]),
    ({ key }: { readonly key: string }) => where({ attr: 'key', eq: key }),
    first<LocationRecord>,
  ),
  addLocation: post('/Location', (location: NewLocation) => ({
    accountType: location.accountType,
    addressLine1: location.addressLine1,
    addressLine2: location.addressLine2,
    city: location.city,
    country: location.country,
    deliveryDays: location.deliveryDays,
    description: location.description,
    district: location.district,
    email: location.email,
    key: location.key,
    locationType: location.locationType,
    organization: location.organization,
    phone1: location.phone1,
    phone1Type: location.phone1Type,
    phone2: location.phone2,
    phone2Type: location.phone2Type,
    serviceTimeType: location.serviceTimeType,
    state: location.state,
    taxID: location.taxID,
    timeWindowType: location.timeWindowType,
    zipCode: location.zipCode,
  })),
}
