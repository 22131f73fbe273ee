import { ASSIGN_HELPER, UNASSIGN_HELPER } from '../../driver/actions'
import type { ActionType } from '../../store/action'
import { type Case, replaceOn } from '../../store/reducer'
import { pickByIds } from '../../util/collections'
import {
  CHECK_IF_QUANTITY_PRODUCTS_IS_ZERO,
  FETCH_ACCOUNT_TYPE,
  FETCH_ALLOWED_LOCATION_TYPES,
  FETCH_ALLOWED_SKU_TYPES,
  FETCH_BANK_LIST,
  FETCH_FORRO_CONFIG,
  FETCH_HELPERS,
  FETCH_LOCATION_ORGANIZATION,
  FETCH_LOCATION_TYPE,
  FETCH_LOCATIONS_OFFLINE,
  FETCH_ORDER_CLASS_LIST,
  FETCH_SERVICE_TIME_TYPE,
  FETCH_SIZE_ALIAS,
  FETCH_SKU_PRICES_LIST,
  FETCH_SKU_SIZE_CONVERSIONS,
  FETCH_STOP_TYPES,
  FETCH_TIME_WINDOW_TYPE,
  FINISH_SELECTING_SKU_TO_PICKUP,
  REMOVE_STOPS,
  RM_SKU_TO_PICKUP,
  SET_CURRENT_ORDER_CLASS_ID,
  SET_CURRENT_PAYMENT_METHOD_ID,
  UPDATE_HELPER_SEARCH,
} from '../actions'
import type { Id, RouteTables } from '../records'
import { pricesBySku } from '../skuPrices'
import { getCurrentRoute } from './currentRoute'
import { isOfRequestedRoute, overtakeLoads } from './load'
import { dropAll, mapTable, mergeFields, mergeTable, mergeTables, patchAll } from './merge'
import { getPhoneId } from './phoneIds'
import { unselectSkus } from './phoneRecords'
import { withoutVisits } from './quantitiesAtStops'
import { type LocationOptions, type RouteEntitiesState, withTables } from './state'

/** The answer goes into fields. What's asked for again is mostly the same, and then they stay the very same. */
const onAnswer = <Args, Data>(
  type: ActionType<{ readonly args: Args; readonly data: Data }>,
  toFields: (data: Data, state: RouteEntitiesState, args: Args) => Partial<RouteEntitiesState>,
): Case<RouteEntitiesState> =>
  replaceOn(type, (state, { args, data }) => mergeFields(state, toFields(data, state, args)))

/** The answer goes into tables. */
const onTables = <Args, Data>(
  type: ActionType<{ readonly args: Args; readonly data: Data }>,
  toTables: (data: Data, tables: RouteTables, args: Args) => Partial<RouteTables>,
): Case<RouteEntitiesState> =>
  onAnswer(type, (data, { entities }, args) => ({
    entities: { ...entities, ...toTables(data, entities, args) },
  }))

const withOptions = (state: RouteEntitiesState, options: LocationOptions) => ({
  newLocation: { ...state.newLocation, ...options },
})

function removeStops(state: RouteEntitiesState, serverIds: readonly Id[]): RouteEntitiesState {
  const { stops, routes } = state.entities
  const stopIds = serverIds.flatMap(id => getPhoneId(stops, id) ?? [])
  const route = getCurrentRoute(state.entities)
  const tables = {
    stops: dropAll(stops, stopIds),
    routes: patchAll(routes, route ? [route.id] : [], ({ stops: ids }) => ({
      stops: ids?.filter(id => !stopIds.includes(id)),
    })),
  }
  // A load that is under way may still bring them.
  return overtakeLoads(withTables(withoutVisits(state, pickByIds(stops, stopIds)), tables))
}

/** Lists to choose from, helpers, and what the office tells the phone. */
export const lookupCases: readonly Case<RouteEntitiesState>[] = [
  onTables(FETCH_SIZE_ALIAS.SUCCEEDED, (data, { sizeAliases }) => ({
    sizeAliases: mergeTable(sizeAliases, data),
  })),
  onTables(FETCH_SKU_SIZE_CONVERSIONS.SUCCEEDED, (data, tables) => mergeTables(tables, data.entities)),
  onTables(FETCH_STOP_TYPES.SUCCEEDED, (data, { stopTypes }) => ({
    stopTypes: mergeTable(
      stopTypes,
      mapTable(data, type => ({ ...type, visibleToDriver: type.visibleToDriver ?? true })),
    ),
  })),
  onTables(FETCH_FORRO_CONFIG.SUCCEEDED, ({ proactiveRouteOptConfig }, { routes }, { routeId }) => ({
    routes: patchAll(routes, proactiveRouteOptConfig ? [routeId] : [], () => ({ proactiveRouteOptConfig })),
  })),
  replaceOn(REMOVE_STOPS, removeStops),

  onAnswer(FETCH_ORDER_CLASS_LIST.SUCCEEDED, orderClassList => ({ orderClassList })),
  onAnswer(FETCH_SKU_PRICES_LIST.SUCCEEDED, (prices, state, args) =>
    isOfRequestedRoute(state, args) ? { skuPrices: pricesBySku(prices) } : {},
  ),
  onAnswer(FETCH_BANK_LIST.SUCCEEDED, banks => ({ banks })),
  onAnswer(FETCH_ALLOWED_SKU_TYPES.SUCCEEDED, allowedSkuTypes => ({ allowedSkuTypes })),
  onAnswer(FETCH_ALLOWED_LOCATION_TYPES.SUCCEEDED, allowedLocationTypes => ({ allowedLocationTypes })),
  onAnswer(FETCH_LOCATIONS_OFFLINE.SUCCEEDED, locationsOffline => ({ locationsOffline })),
  onAnswer(FETCH_ACCOUNT_TYPE.SUCCEEDED, (accountType, state) => withOptions(state, { accountType })),
  onAnswer(FETCH_LOCATION_TYPE.SUCCEEDED, (locationType, state) => withOptions(state, { locationType })),
  onAnswer(FETCH_SERVICE_TIME_TYPE.SUCCEEDED, (serviceTime, state) => withOptions(state, { serviceTime })),
  onAnswer(FETCH_TIME_WINDOW_TYPE.SUCCEEDED, (windowType, state) => withOptions(state, { windowType })),
  onAnswer(FETCH_LOCATION_ORGANIZATION.SUCCEEDED, (organization, state) =>
    withOptions(state, { organization }),
  ),

  replaceOn(SET_CURRENT_ORDER_CLASS_ID, (state, currentOrderClassId) => ({
    ...withTables(state, { skus: unselectSkus(state.entities.skus) }),
    currentOrderClassId,
  })),
  replaceOn(SET_CURRENT_PAYMENT_METHOD_ID, (state, currentPaymentMethodId) => ({
    ...state,
    currentPaymentMethodId,
  })),
  replaceOn(RM_SKU_TO_PICKUP, (state, skuId) =>
    withTables(state, { skus: patchAll(state.entities.skus, [skuId], () => ({ selected: false })) }),
  ),
  replaceOn(FINISH_SELECTING_SKU_TO_PICKUP, (state, skus) => withTables(state, { skus })),
  replaceOn(CHECK_IF_QUANTITY_PRODUCTS_IS_ZERO, (state, isQuantityProductsIsZero) => ({
    ...state,
    isQuantityProductsIsZero,
  })),

  replaceOn(UPDATE_HELPER_SEARCH, (state, helpersQuery) => ({ ...state, helpersQuery })),
  // Of a slow search the driver may have typed more since.
  onAnswer(FETCH_HELPERS.SUCCEEDED, ({ entities }, { helpersQuery }, { query = '' }) =>
    query === helpersQuery ? { helpersFromSearch: entities.drivers ?? {} } : {},
  ),
  replaceOn(ASSIGN_HELPER.SUCCEEDED, (state, { args: { helperId, login }, data }) => {
    const found = { ...state, helpersFromSearch: dropAll(state.helpersFromSearch, [helperId]) }
    if (!data?.id) return found
    const { drivers, helperAssignments } = state.entities
    const helper = { login, ...state.helpersFromSearch[helperId], id: helperId, helperAssignment: data.id }
    return withTables(found, {
      drivers: mergeTable(drivers, { [helperId]: helper }),
      helperAssignments: mergeTable(helperAssignments, { [data.id]: { id: data.id, helper: helperId } }),
    })
  }),
  replaceOn(UNASSIGN_HELPER.SUCCEEDED, (state, { args: { helperId, helperAssignmentId } }) => ({
    ...withTables(state, {
      drivers: dropAll(state.entities.drivers, [helperId]),
      helperAssignments: dropAll(state.entities.helperAssignments, [helperAssignmentId]),
    }),
    helpersQuery: '',
  })),
]
