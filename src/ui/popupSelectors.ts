/*
 * Builds a set of selectors for each dialog whose state lies under its own key in `state.ui`. The
 * helper below turns a key into a selector of that slice and hands it to
 * `createPopupFragmentSelectors`; the constants only choose the key. The keys have to match those
 * that the actions in `popups.ts` carry, since the reducer files a dialog's state under them.
 */
import { createPopupFragmentSelectors, type PopupFragment } from '../fragments/popup'
import type { RootState } from '../store/state'
import type { PopupDataOf } from './popups'
import type { PopupKey } from './state'

/**
 * `Key` is inferred as the literal that is passed, so the data gets the type that `PopupDataOf`
 * has for that one dialog. The cast leaves `undefined` in the type, because a dialog that was
 * never used has no slice.
 */
const popup = <Key extends PopupKey>(key: Key) =>
  createPopupFragmentSelectors(
    (state: RootState) => state.ui[key] as PopupFragment<PopupDataOf<Key>> | undefined,
  )

export const addConsigneePopupSelector = popup('addConsigneePopup')
export const bulkStopCancellationPopupSelectors = popup('bulkStopCancellationPopup')
/**
 * The key lacks the usual `Popup` ending, and has to stay so because stored state lies under it.
 */
export const clearQueuePopupSelectors = popup('clearQueue')
export const cloneStopPopupSelectors = popup('cloneStopPopup')
export const consignedSkuManagementPopupSelectors = popup('consignedSkuManagementPopup')
export const countdownPopupSelectors = popup('countdownPopup')
export const finishHosPopupSelectors = popup('finishHosPopup')
export const forroPopupSelectors = popup('forroPopup')
export const helperAssignmentPopUpSelectors = popup('helperAssignmentPopup')
export const helperLoginPopUpSelectors = popup('helperLoginPopup')
export const helperUnassignmentPopUpSelectors = popup('helperUnassignmentPopup')
export const hosCountdownPopupSelectors = popup('hosCountdownPopup')
export const leaveDCPopUpSelectors = popup('leaveDCPopup')
export const leavePhotoAlbumPopupSelectors = popup('leavePhotoAlbumPopup')
export const onBoardPopupSelectors = popup('onBoardPopup')
export const reopenRoutePopupSelectors = popup('reopenRoutePopup')
export const requestLoadingPopupSelectors = popup('requestLoadingPopup')
export const requestLoadingErrorPopupSelectors = popup('requestLoadingErrorPopup')
export const rescheduleStopPopupSelectors = popup('rescheduleStopPopup')
/**
 * The name leaves out `route`, but the slice is `ui.routeAssignmentPopup`.
 */
export const assignmentPopUpSelectors = popup('routeAssignmentPopup')
export const startHOSPopUpSelectors = popup('startHOSPopup')
export const selfBillingPopupSelectors = popup('selfBillingPopup')
export const requestBillingPopupSelectors = popup('requestBillingPopup')
export const documentInvoicePopupSelectors = popup('documentInvoicePopup')
/**
 * `popups.ts` exports its actions under this same name, so a module that needs both has to rename
 * one.
 */
export const fixAmountsPopup = popup('fixAmountsPopup')
export const bankCheckPopupSelectors = popup('bankCheckPopup')
export const pendingPrintStopPopupSelectors = popup('pendingPrintStopPopup')
export const confirmApprovalPopupSelectors = popup('confirmApprovalPopup')
export const sendEmailPopupSelectors = popup('sendEmailPopup')
export const instructionsPopupSelectors = popup('instructionsPopup')
export const pendingStockReportPopupSelectors = popup('pendingStockReportPopup')
