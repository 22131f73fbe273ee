import type { RootState } from '../store/state'
import { DETAIL_LEVEL } from './constants'
import { fieldsOf } from './fieldSelectors'
import { userConfigurationDefaults } from './userConfiguration'

export const getUserConfiguration = ({ configuration }: RootState) => configuration.userConfiguration

const setting = fieldsOf(getUserConfiguration, userConfigurationDefaults)

/** In metres. */
export const getAccuracyMetersToIgnorePosition = setting('accuracyMetersToIgnorePosition')
export const getAllowDamaged = setting('allowDamaged')
export const getAllowOver = setting('allowOver')
export const getAllowShort = setting('allowShort')
export const askEndJourneyInCompleteRoute = setting('askEndJourneyInCompleteRoute')
export const getConfirmDeliveriesBeforeDepart = setting('confirmDeliveriesBeforeDepart')
export const getDefaultHosType = setting('defaultHoursOfServiceType')
export const getDetailLevelFromUserConfiguration = setting('detailLevel')
export const getDownloadLocationOffline = setting('downloadLocationOffline')
export const getDriverMustDoStartService = setting('driverMustDoStartService')
export const getDriverNextStop = setting('enableVLDriverNextStop')
export const getFinishHosOnCompleteRoute = setting('finishHosOnCompleteRoute')
export const getMandatoryReasonForDamaged = setting('mandatoryReasonForDamaged')
export const getMandatoryReasonForDelivery = setting('mandatoryReasonForDelivery')
export const getMandatoryReasonForOver = setting('mandatoryReasonForOver')
export const getMandatoryReasonForPickup = setting('mandatoryReasonForPickup')
export const getMandatoryReasonForShort = setting('mandatoryReasonForShort')
export const getMandatorySignature = setting('mandatorySignature')
export const getMinutesToSyncChatMessages = setting('minutesToSyncChatMessages')
export const getPackagingLoanEnabled = setting('packagingLoanEnabled')
export const getPushNotificationEnabled = setting('pushNotificationEnabled')
export const getCompleteRouteDelayMinutesToAsk = setting('routeEndAskDelayGreaterThan')
export const getRouteListCriteria = setting('routeListCriteria')
export const getStartRouteDelayMinutesToAsk = setting('routeStartAskDelayGreaterThan')
export const getSimplifiedVlDriverWorkflow = setting('simplifiedVlDriverWorkflow')
/** Duty begins with the route, without a word of the driver. */
export const getStartHosOnStartRoute = setting('startHosOnStartRoute')
export const getArriveStopDelayMinutesToAsk = setting('stopAskDelayGreaterThan')
export const getAllowDocumentsByDriver = setting('allowDocumentsByDriver')
export const getShouldAllowPartialPayment = setting('allowCustomerPartialPayment')
export const getAllowMultiplePaymentMethods = setting('allowMultiplePaymentMethods')
export const getDriverCanViewAndReceivePayment = setting('driverCanViewAndReceivePayment')
export const getCustomersCanRateDelivery = setting('customersCanRateDelivery')
export const getDisplayTrackingInfo = setting('displayTrackingInfo')
export const getDriverCanReorderPendingStops = setting('enableDriverReorderStops')
export const getDriverCanReopenRoute = setting('driverCanReopenRoute')
export const getDriverCanAddNewStops = setting('driverCanAddNewStops')

export const detailLevelIsLineItem = (state: RootState) =>
  getDetailLevelFromUserConfiguration(state) === DETAIL_LEVEL.LINE_ITEM
