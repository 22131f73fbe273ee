import { asSent, byId, byKey, deleteUnwantedProps, first, recordIn, recordsIn } from '../answers'
import type {
  AllowedLocationType,
  AllowedSkuType,
  ApprovalRequestConfiguration,
  DelayType,
  DeliverySkuAvailability,
  GlobalConfiguration,
  I18nResource,
  LocaleRecord,
  LocationTypeOption,
  MapConfiguration,
  NodeConfiguration,
  ReasonRecord,
  ReasonType,
  UserConfiguration,
} from '../configurationRecords'
import { get, type Operation, path, post, query } from '../operation'
import { ascending, createFilters, where } from '../query'
import type { Id, Named, OrderClassRecord, SizeAliasRecord, StopTypeRecord, Time } from '../records'

const PAGE_SIZE = 51

interface TranslationQuery {
  readonly locale?: string
  readonly updatedAt?: Time
  /** Keys of the texts that the phone itself shows, by their names there. */
  readonly i18nNativeResources?: Readonly<Record<string, string>>
}

/** Texts that the server changed since the last time. */
const fetchI18nData: Operation<TranslationQuery, readonly I18nResource[]> = (server, args) => {
  const { locale = 'en', updatedAt = '1971-01-01T00:00:00.000Z', i18nNativeResources = {} } = args
  const ask = query(
    'I18NResource',
    createFilters(['key', 'value', 'updatedAt', 'i18nlocale.language', 'i18nlocale.description']),
    {
      ...where(
        { attr: 'key', in: [...server.requiredKeys, ...Object.values(i18nNativeResources)] },
        { attr: 'updatedAt', gt: updatedAt },
        { attr: 'i18nlocale.language', eq: locale },
        { attr: 'module.key', in: ['VelmoraDriver', 'VelmoraDriverGeneric', 'VelmoraLoader'] },
      ),
      sort: [ascending('i18nlocale.language'), ascending('key')],
    },
    asSent<readonly I18nResource[]>,
  )
  return ask(server, args)
}

/** What can be chosen for a new location. */
const options = (entity: string) =>
  query(entity, createFilters(['id', 'key', 'description'], PAGE_SIZE), where(), asSent<readonly Named[]>)

export const configurationOperations = {
  fetchUserConfiguration: get('/Configuration/loggedUser', recordIn<UserConfiguration>),
  fetchMapConfiguration: get('/MapConfiguration/TMS', recordIn<MapConfiguration>),
  fetchNodeConfiguration: get('/NodeConfiguration/host', recordIn<NodeConfiguration>),
  fetchApprovalRequestConfiguration: get(
    ({ id }: { readonly id: Id }) => path`/ManagersApprovalRequestConfiguration/Organization/${id}`,
    recordIn<ApprovalRequestConfiguration>,
  ),
  fetchGlobalConfiguration: query(
    'GlobalConfiguration',
    createFilters([
      'size1AliasConfig.id',
      'size1AliasConfig.key',
      'size2AliasConfig.id',
      'size2AliasConfig.key',
      'size3AliasConfig.id',
      'size3AliasConfig.key',
      'authConfigId',
      'allowChatBetweenDrivers',
    ]),
    {},
    first<GlobalConfiguration>,
  ),
  fetchDeliverySkuAvailability: query(
    'DeliverySkuAvailability',
    createFilters(['id', '*']),
    {},
    first<DeliverySkuAvailability>,
  ),

  fetchReasonCodeList: post(
    ({ reasonType }: { readonly reasonType: ReasonType }) => path`/${reasonType}/filter`,
    () => ({ enabled: true }),
    (reasons?: readonly ReasonRecord[]) => byId(recordsIn(reasons).map(deleteUnwantedProps)),
  ),
  fetchReasonDelayTypes: query(
    'DelayType',
    createFilters(['id', 'routeDelay', 'stopDelay', 'description']),
    where({ attr: 'enabled', eq: true }),
    asSent<readonly DelayType[]>,
  ),

  fetchI18nData,
  fetchI18nKey: query(
    'I18NResource',
    createFilters(['key', 'value']),
    ({ key, locale = 'en' }: { readonly key: string; readonly locale?: string }) =>
      where({ attr: 'key', eq: key }, { attr: 'i18nlocale.language', eq: locale }),
    first<I18nResource>,
  ),
  /** By the name of the language. */
  fetchI18nLocaleList: get('/I18NLocale', (locales?: readonly LocaleRecord[]) =>
    byKey(locales, ({ description }) => description),
  ),

  fetchSizeAlias: get('/SizeAlias', byId<SizeAliasRecord>),
  fetchOrderClassList: get('/OrderClass', byId<OrderClassRecord>),
  fetchBankList: get('/Bank', byId<Named>),
  fetchStopTypes: post(
    path`/StopType/filter?criteria=${createFilters([
      'id',
      'key',
      'type',
      'description',
      'locationRequired',
      'visibleToDriver',
    ])}`,
    () => ({}),
    byId<StopTypeRecord>,
  ),

  fetchAccountType: options('AccountType'),
  fetchLocationOrganization: options('Organization'),
  fetchTimeWindowType: options('TimeWindowType'),
  fetchServiceTimeType: options('ServiceTimeType'),
  fetchLocationType: query(
    'LocationType',
    createFilters(['id', 'description', 'key', 'enabled'], PAGE_SIZE),
    where(),
    asSent<readonly LocationTypeOption[]>,
  ),
  fetchAllowedLocationTypes: query(
    'AllowedLocationType',
    createFilters(['id', 'locationType.id', 'orderClass.id']),
    ({ locationTypeArray }: { readonly locationTypeArray: readonly Id[] }) =>
      where(
        { attr: 'locationType.id', in: locationTypeArray },
        { attr: 'orderClass.allowNewOrder', eq: true },
      ),
    byId<AllowedLocationType>,
  ),
  fetchAllowedSkuTypes: query(
    'AllowedSkuType',
    createFilters(['id', 'skuType.id', 'orderClass.id']),
    ({ orderClassArray }: { readonly orderClassArray: readonly Id[] }) =>
      where({ attr: 'orderClass.id', in: orderClassArray }),
    asSent<readonly AllowedSkuType[]>,
  ),
}
