import type { ComponentType } from 'react'
import { deferDialog } from '../frame/defer'
import { ClearQueuePopup } from '../frame/dialogs/ClearQueuePopup'
import { isSendingBeforeRouteEnds, QueueProcessingPopup } from '../frame/dialogs/QueueProcessingPopup'
import { RequestLoadingErrorPopup } from '../frame/dialogs/RequestLoadingErrorPopup'
import { RequestLoadingPopup } from '../frame/dialogs/RequestLoadingPopup'
import { OnBoardPopup } from '../login/onboarding/OnBoardPopup'
import { getInvoiceAtPrinter, isWaitingForApproval } from '../route/selectors'
import type { RootState } from '../store/state'
import {
  assignmentPopUpSelectors,
  bankCheckPopupSelectors,
  bulkStopCancellationPopupSelectors,
  clearQueuePopupSelectors,
  cloneStopPopupSelectors,
  confirmApprovalPopupSelectors,
  consignedSkuManagementPopupSelectors,
  countdownPopupSelectors,
  documentInvoicePopupSelectors,
  finishHosPopupSelectors,
  fixAmountsPopup,
  forroPopupSelectors,
  getStartDutyPopupVisible,
  helperAssignmentPopUpSelectors,
  helperLoginPopUpSelectors,
  helperUnassignmentPopUpSelectors,
  hosCountdownPopupSelectors,
  instructionsPopupSelectors,
  leavePhotoAlbumPopupSelectors,
  onBoardPopupSelectors,
  pendingPrintStopPopupSelectors,
  pendingStockReportPopupSelectors,
  reopenRoutePopupSelectors,
  requestBillingPopupSelectors,
  requestLoadingErrorPopupSelectors,
  requestLoadingPopupSelectors,
  rescheduleStopPopupSelectors,
  selfBillingPopupSelectors,
  sendEmailPopupSelectors,
  startHOSPopUpSelectors,
} from '../ui/selectors'

/** It comes back when the driver is told nothing else. */
const isRunningEventShown = (state: RootState) =>
  startHOSPopUpSelectors.isVisible(state) &&
  !requestLoadingPopupSelectors.isVisible(state) &&
  !requestLoadingErrorPopupSelectors.isVisible(state)

const isInvoiceAtPrinter = (state: RootState) => getInvoiceAtPrinter(state) !== undefined

/** A manager may still have answered. */
const isTimeForApprovalOver = (state: RootState) =>
  confirmApprovalPopupSelectors.isVisible(state) && isWaitingForApproval(state)

/** Those of the working day are loaded together, before they're needed. */
const defer = (name: keyof typeof import('./dialogsOfTheDay')) =>
  deferDialog(async () => (await import('./dialogsOfTheDay'))[name])

/** The dialogs that can open over any page. Each is there only while its condition holds. */
export const dialogs: readonly (readonly [isOpen: (state: RootState) => boolean, Dialog: ComponentType])[] = [
  [assignmentPopUpSelectors.isVisible, defer('RouteAssignmentPopup')],
  [bulkStopCancellationPopupSelectors.isVisible, defer('BulkStopCancellationPopup')],
  [clearQueuePopupSelectors.isVisible, ClearQueuePopup],
  [cloneStopPopupSelectors.isVisible, defer('CloneStopPopup')],
  [consignedSkuManagementPopupSelectors.isVisible, defer('ConsignedSkuManagementPopup')],
  [finishHosPopupSelectors.isVisible, defer('FinishHosPopup')],
  [helperAssignmentPopUpSelectors.isVisible, defer('HelperAssignmentPopup')],
  [helperLoginPopUpSelectors.isVisible, defer('HelperLoginPopup')],
  [helperUnassignmentPopUpSelectors.isVisible, defer('HelperUnassignmentPopup')],
  [hosCountdownPopupSelectors.isVisible, defer('HosCountdownPopup')],
  [isRunningEventShown, defer('StartHosPopup')],
  [requestLoadingErrorPopupSelectors.isVisible, RequestLoadingErrorPopup],
  [requestLoadingPopupSelectors.isVisible, RequestLoadingPopup],
  [leavePhotoAlbumPopupSelectors.isVisible, defer('LeavePhotoAlbumPopup')],
  [forroPopupSelectors.isVisible, defer('ForroPopup')],
  [onBoardPopupSelectors.isVisible, OnBoardPopup],
  [isSendingBeforeRouteEnds, QueueProcessingPopup],
  [reopenRoutePopupSelectors.isVisible, defer('ReopenRoutePopup')],
  [documentInvoicePopupSelectors.isVisible, defer('DocumentInvoicePopup')],
  [isInvoiceAtPrinter, defer('InvoiceAtPrinterPopup')],
  [isWaitingForApproval, defer('RequestApprovalPopup')],
  [rescheduleStopPopupSelectors.isVisible, defer('RescheduleStopPopup')],
  [getStartDutyPopupVisible, defer('StartDutyPopup')],
  [pendingPrintStopPopupSelectors.isVisible, defer('PendingPrintStopPopup')],
  [isTimeForApprovalOver, defer('ConfirmApprovalPopup')],
  [selfBillingPopupSelectors.isVisible, defer('SelfBillingPopup')],
  [requestBillingPopupSelectors.isVisible, defer('RequestBillingPopup')],
  [sendEmailPopupSelectors.isVisible, defer('SendEmailPopup')],
  [pendingStockReportPopupSelectors.isVisible, defer('PendingStockReportPopup')],
  [instructionsPopupSelectors.isVisible, defer('InstructionsPopup')],
  [fixAmountsPopup.isVisible, defer('FixAmountsPopup')],
  [bankCheckPopupSelectors.isVisible, defer('BankCheckPopup')],
  [countdownPopupSelectors.isVisible, defer('CountdownPopup')],
]
