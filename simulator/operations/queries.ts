import { ask, get, type Operation, type Operations, projected } from '../operation'
import { type Condition, isLike, type QueryBody, query } from '../query'
import { tableOf } from '../tables'

/** The fields that a query restricts; "or" where it offers a choice. */
const restrictedFields = (conditions: readonly Condition[] = []): string[] =>
  conditions.flatMap(({ attr, and, or }) => [
    ...(attr ? [attr] : []),
    ...(or ? ['or'] : []),
    ...restrictedFields(and),
    ...restrictedFields(or),
  ])

interface Marks {
  /** Fields that only this call restricts. */
  where?: readonly string[]
  /** Fields that only this call asks for. */
  asks?: readonly string[]
  withoutSession?: boolean
}

/** Where several calls read an entity, the one with the fewest marks comes last. */
const queryOf = (entity: string, { where = [], asks = [], withoutSession }: Marks = {}): Operation =>
  ask<QueryBody>(
    `/${entity}/restrictions`,
    ({ data, body, criteria, params, isTerse }) =>
      query(tableOf(data, params.entity ?? entity), body, { filters: ['*'], ...criteria }, isTerse),
    [],
    {
      withoutSession,
      appliesTo: ({ body, criteria }) => {
        const restricted = restrictedFields(body.criteriaChain)
        return (
          where.every(field => restricted.includes(field)) &&
          asks.every(field => criteria.filters?.includes(field))
        )
      },
    },
  )

/** The records that are like the body, which is an example. */
export const filterOf = (entity: string) =>
  ask(`/${entity}/filter`, call => {
    const found = tableOf(call.data, entity).filter(record => isLike(record, call.body))
    return projected(call, found)
  })

const listOf = (entity: string, withoutSession?: boolean) =>
  get(`/${entity}`, ({ data }) => tableOf(data, entity), [], { withoutSession })

const DRIVER = 'route.driverAssignments.driver.login'
const HELPER = 'route.helperAssignments.helper.login'
const EQUIPMENT = 'route.equipmentAssignments.equipment.id'

/** Calls that need nothing but the tables. */
export const queryOperations = {
  fetchAccountType: queryOf('AccountType'),
  fetchAllowedLocationTypes: queryOf('AllowedLocationType'),
  fetchAllowedSkuTypes: queryOf('AllowedSkuType'),
  fetchBankList: listOf('Bank'),
  fetchBillingAppliedRule: queryOf('BillingAppliedRule'),
  fetchDeliverySkuAvailability: queryOf('DeliverySkuAvailability'),
  fetchHelpers: queryOf('Driver', { where: ['driverType'] }),
  fetchDriver: queryOf('Driver'),
  fetchEquipment: queryOf('Equipment'),
  fetchForroConfig: queryOf('Route'),
  fetchGlobalConfiguration: queryOf('GlobalConfiguration'),
  fetchHosServiceTypeDaysList: queryOf('HoursOfServiceTypeDays'),
  fetchHosServiceTypeList: listOf('HoursOfServiceType'),
  fetchI18nData: queryOf('I18NResource', { where: ['updatedAt'], withoutSession: true }),
  fetchI18nKey: queryOf('I18NResource', { withoutSession: true }),
  fetchI18nLocaleList: listOf('I18NLocale', true),
  fetchLocationOrganization: queryOf('Organization'),
  fetchLocationType: queryOf('LocationType'),
  fetchLocationsByDescription: queryOf('Location', { where: ['description'] }),
  fetchDriverLocationByKey: queryOf('Location', { where: ['key'], asks: ['taxID'] }),
  fetchLocationId: queryOf('Location', { where: ['key'] }),
  fetchLocationsOffline: queryOf('Location'),
  fetchMobileDocumentTemplate: queryOf('MobileDocument'),
  fetchOrderClassList: listOf('OrderClass'),
  fetchOrganizationSkuPricesList: queryOf('SkuOrganizationPriceList'),
  fetchReasonCodeList: ['UndeliverableCode', 'CancelCode', 'ReasonCode'].map(filterOf),
  fetchReasonDelayTypes: queryOf('DelayType'),
  fetchStartedRouteViews: queryOf('RouteView', { where: [HELPER] }),
  fetchRouteViewsByDriverOrEquipment: queryOf('RouteView', { where: ['or', DRIVER, EQUIPMENT] }),
  fetchRouteViewsByDriverAndEquipment: queryOf('RouteView', { where: [DRIVER, EQUIPMENT] }),
  fetchRouteViewsByDriver: queryOf('RouteView', { where: [DRIVER] }),
  fetchRouteViewsByEquipment: queryOf('RouteView', { where: [EQUIPMENT] }),
  fetchRouteViewsByKey: queryOf('RouteView', { where: ['route.key'] }),
  fetchRouteViewsById: queryOf('RouteView'),
  fetchRouteViewStops: queryOf('Stop'),
  fetchServiceTimeType: queryOf('ServiceTimeType'),
  fetchSizeAlias: listOf('SizeAlias'),
  fetchSkuList: queryOf('Sku', { asks: ['description'] }),
  fetchSkuId: queryOf('Sku'),
  fetchSkuSizeConversions: queryOf('SkuSizeConversion'),
  fetchStopTypes: filterOf('StopType'),
  fetchSurveys: queryOf('Survey'),
  fetchTimeWindowType: queryOf('TimeWindowType'),
  /** The choices of a survey's question can be records of any entity. */
  fetchEntitiesFromQuestion: queryOf(':entity'),
} satisfies Operations
