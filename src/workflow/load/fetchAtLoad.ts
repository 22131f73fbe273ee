import { requestApiCall } from '../../calls/connectivity/actions'
import { READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR } from '../../calls/phone/actions'
import { getLastPosition } from '../../calls/phone/selectors'
import { FETCH_USER_CONFIGURATION } from '../../configuration/actions'
import { getAllowDocumentsByDriver, getDownloadLocationOffline } from '../../configuration/selectors'
import { FETCH_DRIVER, FETCH_DRIVER_LOCATION_BY_KEY } from '../../driver/actions'
import { getActiveDriver } from '../../driver/selectors'
import {
  ADD_LOCATION,
  FETCH_ALLOWED_LOCATION_TYPES,
  FETCH_ALLOWED_SKU_TYPES,
  FETCH_BANK_LIST,
  FETCH_BILLING_APPLIED_RULE,
  FETCH_FORRO_CONFIG,
  FETCH_LOCATIONS_NEAR,
  FETCH_LOCATIONS_OFFLINE,
  FETCH_ORDER_CLASS_LIST,
  FETCH_ORGANIZATION_SKU_PRICES_LIST,
  FETCH_ROUTE_DETAILS,
  FETCH_SIZE_ALIAS,
  FETCH_SKU_LIST,
  FETCH_SKU_PRICES_LIST,
  FETCH_SKU_SIZE_CONVERSIONS,
  FETCH_STOP_TYPES,
} from '../../route/actions'
import {
  getAllLocationTypes,
  getLocationsNearQuery,
  getRawHolderMaterials,
  getRawOrderClassList,
  getRawPlannedConsignedSkus,
  getRawRoute,
  getRawSkus,
  getSkuBlackList,
  hasStartedRoute,
} from '../../route/selectors'
import type { Id, Table } from '../../server/records'
import { getBillingRulesEnabled, getMobileDocumentsEnabled } from '../../session/featureToggle/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now } from '../../store/state'
import { latest, type Routine } from '../../store/watch'

/** The driver needn't see that the app is waiting; but without it prices and quantities would go wrong in silence. */
const quiet = { ignoreLoadingFeedback: true, isNeeded: true }

const keysOf = (table: Table<unknown>): readonly Id[] => Object.keys(table).map(Number)
const skusOf = (table: Table<{ readonly sku?: Id }>): readonly Id[] =>
  Object.values(table).flatMap(({ sku }) => sku ?? [])

const fetchSizeConversions = ({ state }: Now): Sendable => {
  const skuIds = keysOf(getRawSkus(state))
  if (skuIds.length === 0) return []
  const args = {
    skuIds,
    skuChildIds: [...skusOf(getRawPlannedConsignedSkus(state)), ...skusOf(getRawHolderMaterials(state))],
    billingRulesEnabled: getBillingRulesEnabled(state),
    mobileDocumentsEnabled: getMobileDocumentsEnabled(state),
    ...quiet,
  }
  return requestApiCall('fetchSkuSizeConversions', args, FETCH_SKU_SIZE_CONVERSIONS)
}

/** What documents, and orders at the door, are made of. */
const fetchForBilling = ({ state }: Now): Sendable => {
  const { key = '' } = getActiveDriver(state)
  return getBillingRulesEnabled(state)
    ? [
        requestApiCall('fetchStopTypes', quiet, FETCH_STOP_TYPES),
        requestApiCall('fetchOrderClassList', quiet, FETCH_ORDER_CLASS_LIST),
        requestApiCall('fetchDriverLocationByKey', { key, ...quiet }, FETCH_DRIVER_LOCATION_BY_KEY),
        requestApiCall('fetchBillingAppliedRule', quiet, FETCH_BILLING_APPLIED_RULE),
        requestApiCall('fetchBankList', quiet, FETCH_BANK_LIST),
      ]
    : []
}

/** Whether, and how, the server suggests the next stop. */
export const fetchSuggestionRules = (routeId: Id) =>
  requestApiCall('fetchForroConfig', { routeId, ...quiet }, FETCH_FORRO_CONFIG)

/** Of a route that isn't under way yet they're fetched when it starts. */
const fetchSuggestionRulesUnderWay = ({ state }: Now): Sendable => {
  const route = getRawRoute(state)
  return route?.proactiveRouteOptEnabled && hasStartedRoute(state) ? fetchSuggestionRules(route.id) : []
}

/** For a route that the phone didn't have. */
export const fetchRouteData = [fetchSizeConversions, fetchForBilling, fetchSuggestionRulesUnderWay]

const fetchAllowedTypes = ({ state }: Now): Sendable => {
  const orderClassArray = keysOf(getRawOrderClassList(state))
  const locationTypeArray = keysOf(getAllLocationTypes(state))
  const hasBillingRules = getBillingRulesEnabled(state)
  if (hasBillingRules && orderClassArray.length === 0) return fetchAllSkus
  return [
    hasBillingRules
      ? requestApiCall('fetchAllowedSkuTypes', { orderClassArray, isNeeded: true }, FETCH_ALLOWED_SKU_TYPES)
      : [],
    getMobileDocumentsEnabled(state) && locationTypeArray.length > 0
      ? requestApiCall(
          'fetchAllowedLocationTypes',
          { locationTypeArray, isNeeded: true },
          FETCH_ALLOWED_LOCATION_TYPES,
        )
      : [],
  ]
}

const getKnownSkus = getSkuBlackList()
const getPricedSkus = getSkuBlackList('sku.')

/** Documents, and new orders of goods to be picked up, may name any SKU of the company. */
const fetchAllSkus = ({ state }: Now): Sendable => {
  const canPickUpMore = Object.values(getRawOrderClassList(state)).some(
    ({ allowNewOrder = true, pickup }) => allowNewOrder && pickup,
  )
  if (!getAllowDocumentsByDriver(state) && !canPickUpMore) return []
  const mobileDocumentsEnabled = getMobileDocumentsEnabled(state)
  return [
    requestApiCall(
      'fetchSkuList',
      { skuBlackList: getKnownSkus(state), mobileDocumentsEnabled, ...quiet },
      FETCH_SKU_LIST,
    ),
    requestApiCall(
      'fetchOrganizationSkuPricesList',
      { skuBlackList: getPricedSkus(state), ...quiet },
      FETCH_ORGANIZATION_SKU_PRICES_LIST,
    ),
  ]
}

/** Places where the driver can add stops without a network. */
const fetchOfflineLocations = ({ state }: Now) =>
  getDownloadLocationOffline(state)
    ? requestApiCall(
        'fetchLocationsOffline',
        { billingRulesEnabled: getBillingRulesEnabled(state), ...quiet },
        FETCH_LOCATIONS_OFFLINE,
      )
    : undefined

const nearPosition = READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR

/** What the screens need beside the route itself, and what asks for it. */
export const routeDataRoutine = [
  latest(FETCH_DRIVER.SUCCEEDED, () => requestApiCall('fetchSizeAlias', quiet, FETCH_SIZE_ALIAS)),
  // A place that the driver has just recorded belongs to them too.
  latest([FETCH_USER_CONFIGURATION.SUCCEEDED, ADD_LOCATION.SUCCEEDED], () => fetchOfflineLocations),
  latest(FETCH_ROUTE_DETAILS.REQUESTED, ({ payload: { args } }) =>
    args.hasRouteData || (args.preventNavigationOnSuccess && args.hasLoadedRouteBefore)
      ? undefined
      : requestApiCall('fetchSkuPricesList', { routeId: args.routeId, ...quiet }, FETCH_SKU_PRICES_LIST),
  ),
  latest(FETCH_ORDER_CLASS_LIST.SUCCEEDED, () => fetchAllowedTypes),
  latest(FETCH_ALLOWED_SKU_TYPES.SUCCEEDED, () => fetchAllSkus),
  // Without a new position the last one will do.
  latest([nearPosition.SUCCEEDED, nearPosition.CANCELLED, nearPosition.FAILED], () => ({ state }: Now) => {
    const { latitude, longitude } = getLastPosition(state)
    // What the driver looked for the last time still stands in the search field.
    const query = getLocationsNearQuery(state)
    return requestApiCall('fetchLocationsNear', { query, latitude, longitude }, FETCH_LOCATIONS_NEAR)
  }),
] satisfies Routine
