import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { getCurrentRoute } from '../../entities/currentRoute'
import type { Route, Table } from '../../records'
import { entitiesField, table } from './read'

/** The route that is driven, as it's kept. */
export const getRawRoute = ({ route }: RootState): Route | undefined =>
  getCurrentRoute(route.entities.entities)
/** Routes of other drivers that visit the same locations. */
export const getRawEtaRoutes = createSelector(
  [table('routes')],
  (routes): Table<Route> => Object.fromEntries(Object.entries(routes).filter(([, { etaRoute }]) => etaRoute)),
)

export const getRawStops = table('stops')
export const getRawOrders = table('orders')
export const getRawLineItems = table('lineItems')
export const getRawSkus = table('skus')
export const getRawLocations = table('locations')
export const getRawTransports = table('transports')
export const getRawManifests = table('manifests')
export const getRawHolderMaterials = table('holderMaterials')
export const getRawAdditionalMaterials = table('additionalMaterials')
export const getRawDrivers = table('drivers')
export const getRawSkuSizeConversions = table('skuSizeConversions')
export const getRawOrganizations = table('organizations')
/** Loans that the office planned. */
export const getRawPlannedConsignedSkus = table('consignedSkus')
export const getRawStopEtaListeners = table('stopEtaListeners')
export const getRawDriverAssignments = table('driverAssignments')
export const getRawHelperAssignments = table('helperAssignments')
export const getAllStopTypes = table('stopTypes')
export const getAllLocationTypes = table('locationTypes')
export const getAllAccountTypes = table('accountTypes')
export const getAllSizeAliases = table('sizeAliases')
export const getAllDriverPendingBalances = table('driverPendingBalances')
export const getAllLocationPendingPayments = table('locationPendingPayments')
export const getNotLoadedSkus = table('notLoadedSkus')
export const getAllConsignees = table('consignees')
export const getAllStopDocuments = table('stopDocuments')
export const getLocationTimeWindows = table('timeWindows')
export const getLocationOverrideTimeWindows = table('locationOverrideTimeWindows')

export const getRawAllowedSkuTypes = entitiesField('allowedSkuTypes')
export const getRawAllowedLocationTypes = entitiesField('allowedLocationTypes')
export const getRawOrderClassList = entitiesField('orderClassList')
/** Loans made on this route, by stop, then by SKU. */
export const getRawNewConsignedSkus = entitiesField('newConsignedSkus')
/** By the keys of the SKUs. */
export const getAllSkusPrices = entitiesField('skuPrices')
const getNewPrices = entitiesField('newPrices')
/** Totals that were computed anew for what was really delivered. */
export const getLineItemCalculatedPrices = (state: RootState) => getNewPrices(state).lineItems
export const getOrderCalculatedPrices = (state: RootState) => getNewPrices(state).orders
export const getAllLocationsOffline = entitiesField('locationsOffline')
export const getAllHelpersFromSearch = entitiesField('helpersFromSearch')
export const getHelpersQuery = entitiesField('helpersQuery')
export const getRawBanks = entitiesField('banks')
export const getCurrentOrderClassId = entitiesField('currentOrderClassId')
export const getCurrentPaymentMethodId = entitiesField('currentPaymentMethodId')
export const getSelectedPayments = entitiesField('selectedPaymentsToReturn')
export const shouldShowForroPopup = entitiesField('shouldShowForroPopup')
/** Where the driver said to go next. */
export const getNextPlannedStopKey = entitiesField('nextPlannedStopKey')
export const isFetchingRouteDetails = entitiesField('isFetchingRouteDetails')
export const getLastSyncDate = entitiesField('lastSyncDate')
export const isAddingStop = entitiesField('isAddingStop')
