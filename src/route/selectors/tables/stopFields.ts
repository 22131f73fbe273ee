import type { RootState } from '../../../store/state'
import type { ConsignedSkuInWork, Id } from '../../records'
import { stopField } from './read'

export const getCurrentStopKeyOnMap = stopField('currentStopSwiped')
export const getCurrentStopIndexOnMap = stopField('stopIndexOnMap')
export const getSelectedLocationId = stopField('selectedLocation')
export const getSelectedStopTypeId = stopField('selectedStopType')
export const getLocationsNearQuery = stopField('locationsNearQuery')

/** 0, as the key: none is selected. */
export const getSelectedStopIdFromReducer = ({ route }: RootState): Id => route.stop.selectedStop ?? 0
export const getSelectedStopKeyFromReducer = ({ route }: RootState): string | 0 =>
  route.stop.selectedStopKey || 0
export const isInItemEditingMode = stopField('itemEditingMode')

export const getSignature = stopField('stopSignatureById')
export const getRateStarIndexById = stopField('rateStarIndexById')
export const getFeedbackCommentById = stopField('feedbackCommentById')
export const getSelectedConsignee = stopField('selectedConsignee')
export const getTokenInputValue = ({ route }: RootState): string => route.stop.tokenState.tokenValue
export const shouldEnableValidateTokenButton = ({ route }: RootState): boolean =>
  route.stop.tokenState.isTokenInputValid

export const getBulkArriveStopKeys = stopField('bulkArrivalStops')
export const getBulkArriveKey = stopField('bulkArriveKey')
export const getBulkStopCancel = stopField('bulkStopCancel')
export const getStartTimeBulkArrive = stopField('startTimeBulkArrive')
/** When the driver arrived at all stops that are served together. */
export const getArriveAllDate = stopField('arriveAllDate')

export const getPendingCreditsStatusById = stopField('pendingCreditsStatusById')
export const getDocumentsStatusById = stopField('documentsStatusById')

const NO_LOAN: Partial<ConsignedSkuInWork & { readonly isRecovering: boolean }> = {}
export const getSelectedConsignedSku = ({ route }: RootState) => route.stop.selectedConsignedSku ?? NO_LOAN
export const isNewSkuLoanConfirmed = stopField('isNewSkuLoanConfirmed')
export const getConsignedSkuCart = stopField('consignedSkuCart')

export const getDataToChangePaymentMethods = stopField('dataToChangePaymentMethods')
export const getNewPricesTemporaryState = stopField('newPricesTemporaryState')
export const getNewOrderDetails = stopField('newOrderDetails')
export const getNewOrderDetailsWithMultipleUnits = stopField('newOrderDetailsWithMultipleUnits')
