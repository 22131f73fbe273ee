import type { TextKey } from '../../i18n/messages'
import type { ApiCallName } from '../../server/callNames'

/** Translation keys of what the driver reads while a call runs. A call without one leaves the text as it was. */
export const LOADING_RESOURCES_BY_CALLNAME: { readonly [Name in ApiCallName]?: TextKey | '' } = {
  fetchGlobalConfiguration: 'loading.downloading.configurations',
  fetchUserConfiguration: 'loading.downloading.configurations',
  fetchNodeConfiguration: 'loading.downloading.configurations',
  fetchMapConfiguration: 'loading.downloading.configurations',
  fetchApprovalRequestConfiguration: 'loading.downloading.configurations',
  fetchHosServiceTypeList: 'hos.download.types',
  fetchRouteDetails: 'loading.downloading.route',
  fetchReasonCodeList: 'loading.downloading.reasonCodes',
  registerDevice: 'push.registerDeviceOnServer',
  bindModule: 'push.bindModule',
  fetchDriver: 'driver.loading.data',
  fetchEquipment: 'driver.loading.data',
  fetchDriverStatus: 'driver.loading.data',
  fetchMobileDocumentTemplate: 'loading.downloading.documenttemplates',
  fetchBillingAppliedRule: 'loading.downloading.billingappliedrule',
  fetchStopTypes: 'stop.list.stopType',
  fetchSurveys: 'loading.surveys',
  fetchI18nData: 'Locale.list',
  fetchI18nLocaleList: 'Locale.list',
  logout: '',
  login: 'Progress.Authenticating',
}
