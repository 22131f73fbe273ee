import {
  getAllowMultiplePaymentMethods,
  getDriverCanReorderPendingStops,
  getDriverMustDoStartService,
} from '../../../configuration/selectors'
import { isOnDuty } from '../../../driver/selectors'
import { getBillingRulesEnabled } from '../../../session/featureToggle/selectors'
import type { RootState } from '../../../store/state'
import { isOnLoadAuditTab } from '../../../ui/selectors'
import { isStopInProgress, isStopPending } from '../../rules/stopStatus'
import { getTotalAmountOfSelectedStop } from '../money/selectedStopPayments'
import { isForroEnabled } from '../stops/activeRoute'
import { getSelectedStop, isSelectedStopSpecial, shouldHideFeedbackView } from '../stops/selectedStop'
import { getPendingStopsSize, hasStopsInProgress, isShowingRouteViewStops } from '../stops/stopRows'
import { hasManifests } from '../tables/goods'
import { getArriveAllDate } from '../tables/stopFields'
import { isOnBulkArrivalMode } from './bulkArrival'

// Which buttons are shown: what the driver may do at this moment.

/** What was loaded has to be looked through first. */
export const shouldEnableLeaveDCButton = (state: RootState): boolean =>
  isOnDuty(state) && (isOnLoadAuditTab(state) || !hasManifests(state))

export const shouldEnableArriveStopButton = isOnDuty
/** Where several are served together, no service is started. */
export const shouldShowStartServiceButton = (state: RootState): boolean => {
  const stop = getSelectedStop(state)
  return (
    getDriverMustDoStartService(state) &&
    getArriveAllDate(state) === undefined &&
    isStopInProgress(stop) &&
    !stop.actualService
  )
}
export const shouldShowDepartStopButton = (state: RootState): boolean =>
  isStopInProgress(getSelectedStop(state)) && !shouldShowStartServiceButton(state)
export const shouldShowProductUnloadButton = (state: RootState): boolean =>
  !isOnBulkArrivalMode(state) && isStopPending(getSelectedStop(state)) && !isSelectedStopSpecial(state)

/** What a customer gets back has to be counted out, too. */
export const shouldShowStopSummaryCarousel = (state: RootState): boolean =>
  (!shouldHideFeedbackView(state) && isStopPending(getSelectedStop(state))) ||
  getTotalAmountOfSelectedStop(state) !== 0
export const shouldShowPaymentsInfoOnDeliveryScreen = (state: RootState): boolean =>
  getBillingRulesEnabled(state) && getAllowMultiplePaymentMethods(state)

const hasStopsToReorder = (state: RootState): boolean =>
  getPendingStopsSize(state) > 1 && !hasStopsInProgress(state) && !isShowingRouteViewStops(state)
/** The server chooses the order, or else the driver. */
export const shouldShowReorderStopsByProButton = (state: RootState): boolean =>
  isForroEnabled(state) && hasStopsToReorder(state)
export const shouldShowReorderPendingStopsByList = (state: RootState): boolean =>
  getDriverCanReorderPendingStops(state) && !isForroEnabled(state) && hasStopsToReorder(state)
