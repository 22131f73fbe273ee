import type { ComponentType } from 'react'
import { SendEmailPopup } from '../documents/email/SendEmailPopup'
import { DocumentInvoicePopup } from '../documents/printing/DocumentInvoicePopup'
import { InvoiceAtPrinterPopup } from '../documents/printing/InvoiceAtPrinterPopup'
import { PendingPrintStopPopup } from '../documents/printing/PendingPrintStopPopup'
import { RequestBillingPopup } from '../documents/selfBilling/RequestBillingPopup'
import { PendingStockReportPopup } from '../documents/stock/PendingStockReportPopup'
import { ClearQueuePopup } from '../frame/dialogs/ClearQueuePopup'
import { isSendingBeforeRouteEnds, QueueProcessingPopup } from '../frame/dialogs/QueueProcessingPopup'
import { RequestLoadingErrorPopup } from '../frame/dialogs/RequestLoadingErrorPopup'
import { RequestLoadingPopup } from '../frame/dialogs/RequestLoadingPopup'
import { HelperAssignmentPopup } from '../helpers/dialogs/HelperAssignmentPopup'
import { HelperLoginPopup } from '../helpers/dialogs/HelperLoginPopup'
import { HelperUnassignmentPopup } from '../helpers/dialogs/HelperUnassignmentPopup'
import { FinishHosPopup } from '../hours/dialogs/FinishHosPopup'
import { HosCountdownPopup } from '../hours/dialogs/HosCountdownPopup'
import { StartDutyPopup } from '../hours/dialogs/StartDutyPopup'
import { StartHosPopup } from '../hours/dialogs/StartHosPopup'
import { OnBoardPopup } from '../login/onboarding/OnBoardPopup'
import { BankCheckPopup } from '../payments/BankCheckPopup'
import { FixAmountsPopup } from '../payments/FixAmountsPopup'
import { LeavePhotoAlbumPopup } from '../plugins/camera/LeavePhotoAlbumPopup'
import { getInvoiceAtPrinter, isWaitingForApproval } from '../route/selectors'
import { ConsignedSkuManagementPopup } from '../stock/loans/ConsignedSkuManagementPopup'
import { ConfirmApprovalPopup } from '../stopService/dialogs/ConfirmApprovalPopup'
import { InstructionsPopup } from '../stopService/dialogs/InstructionsPopup'
import { RequestApprovalPopup } from '../stopService/dialogs/RequestApprovalPopup'
import { RescheduleStopPopup } from '../stopService/dialogs/RescheduleStopPopup'
import type { RootState } from '../store/state'
import {
  assignmentPopUpSelectors,
  bankCheckPopupSelectors,
  bulkStopCancellationPopupSelectors,
  clearQueuePopupSelectors,
  confirmApprovalPopupSelectors,
  consignedSkuManagementPopupSelectors,
  countdownPopupSelectors,
  documentInvoicePopupSelectors,
  finishHosPopupSelectors,
  fixAmountsPopup,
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
  sendEmailPopupSelectors,
  startHOSPopUpSelectors,
} from '../ui/selectors'
import { BulkStopCancellationPopup } from '../workflow/dialogs/BulkStopCancellationPopup'
import { CountdownPopup } from '../workflow/dialogs/CountdownPopup'
import { ReopenRoutePopup } from '../workflow/dialogs/ReopenRoutePopup'
import { RouteAssignmentPopup } from '../workflow/dialogs/RouteAssignmentPopup'

/** It comes back when the driver is told nothing else. */
const isRunningEventShown = (state: RootState) =>
  startHOSPopUpSelectors.isVisible(state) &&
  !requestLoadingPopupSelectors.isVisible(state) &&
  !requestLoadingErrorPopupSelectors.isVisible(state)

const isInvoiceAtPrinter = (state: RootState) => getInvoiceAtPrinter(state) !== undefined

/** A manager may still have answered. */
const isTimeForApprovalOver = (state: RootState) =>
  confirmApprovalPopupSelectors.isVisible(state) && isWaitingForApproval(state)

/** The dialogs that can open over any page. Each is there only while its condition holds. */
export const dialogs: readonly (readonly [isOpen: (state: RootState) => boolean, Dialog: ComponentType])[] = [
  [assignmentPopUpSelectors.isVisible, RouteAssignmentPopup],
  [bulkStopCancellationPopupSelectors.isVisible, BulkStopCancellationPopup],
  [clearQueuePopupSelectors.isVisible, ClearQueuePopup],
  [consignedSkuManagementPopupSelectors.isVisible, ConsignedSkuManagementPopup],
  [finishHosPopupSelectors.isVisible, FinishHosPopup],
  [helperAssignmentPopUpSelectors.isVisible, HelperAssignmentPopup],
  [helperLoginPopUpSelectors.isVisible, HelperLoginPopup],
  [helperUnassignmentPopUpSelectors.isVisible, HelperUnassignmentPopup],
  [hosCountdownPopupSelectors.isVisible, HosCountdownPopup],
  [isRunningEventShown, StartHosPopup],
  [requestLoadingErrorPopupSelectors.isVisible, RequestLoadingErrorPopup],
  [requestLoadingPopupSelectors.isVisible, RequestLoadingPopup],
  [leavePhotoAlbumPopupSelectors.isVisible, LeavePhotoAlbumPopup],
  [onBoardPopupSelectors.isVisible, OnBoardPopup],
  [isSendingBeforeRouteEnds, QueueProcessingPopup],
  [reopenRoutePopupSelectors.isVisible, ReopenRoutePopup],
  [documentInvoicePopupSelectors.isVisible, DocumentInvoicePopup],
  [isInvoiceAtPrinter, InvoiceAtPrinterPopup],
  [isWaitingForApproval, RequestApprovalPopup],
  [rescheduleStopPopupSelectors.isVisible, RescheduleStopPopup],
  [getStartDutyPopupVisible, StartDutyPopup],
  [pendingPrintStopPopupSelectors.isVisible, PendingPrintStopPopup],
  [isTimeForApprovalOver, ConfirmApprovalPopup],
  [requestBillingPopupSelectors.isVisible, RequestBillingPopup],
  [sendEmailPopupSelectors.isVisible, SendEmailPopup],
  [pendingStockReportPopupSelectors.isVisible, PendingStockReportPopup],
  [instructionsPopupSelectors.isVisible, InstructionsPopup],
  [fixAmountsPopup.isVisible, FixAmountsPopup],
  [bankCheckPopupSelectors.isVisible, BankCheckPopup],
  [countdownPopupSelectors.isVisible, CountdownPopup],
]
