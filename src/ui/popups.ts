import { createPopupFragmentActions } from '../fragments/popup'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, OrderPaymentRecord, SizeAliases, Sizes, Time } from '../server/records'
import type { AnnouncedHelper } from '../session/security/actions'
import type { DUE_DATE_INVALID_DIFF, DUE_DATE_INVALID_FORMAT } from './bankCheckErrors'

/** The data that some dialogs have in the store, besides whether they're shown. */
interface PopupData {
  readonly bankCheckPopup: {
    /** The payment that the check completes. */
    readonly orderPaymentInfo: OrderPaymentRecord
    readonly checkNumber: string
    readonly bank: { readonly value: Id; readonly key?: string; readonly label: string }
    /** As typed, in the driver's date format. */
    readonly dueDate: string
    readonly dueDateErrors: '' | typeof DUE_DATE_INVALID_FORMAT | typeof DUE_DATE_INVALID_DIFF
  }
  readonly clearQueue: {
    /** Key of the question, where it's not the usual one. */
    readonly title: string
  }
  readonly consignedSkuManagementPopup: Sizes & SizeAliases
  readonly fixAmountsPopup: { readonly orderId: Id }
  readonly forroPopup: {
    /** The stop that is suggested. */
    readonly stop: { readonly key: string }
    readonly lastSyncDate: Time
    readonly proactiveRouteOptApplied: boolean
  }
  readonly helperLoginPopup: AnnouncedHelper & {
    /** Never stored. */
    readonly password: string
    readonly loginError: boolean
    /** Nobody has looked at the password. */
    readonly isUnreachable: boolean
  }
  readonly rescheduleStopPopup: {
    /** Time of day, "16:30:00". */
    readonly rescheduleTimestamp: string
    /** The driver has confirmed without a time. */
    readonly error: boolean
  }
  readonly startHOSPopup: {
    /** The running event. */
    readonly status: HosEventType
  }
}

export type PopupDataOf<Key> = Key extends keyof PopupData ? PopupData[Key] : Record<never, never>

/** `key` is where the dialog's state lies; like the fragment's name it's stored, and never changes. */
const popup = <Key extends string>(key: Key, fragmentName: string = key) => ({
  key,
  ...createPopupFragmentActions<PopupDataOf<Key>>('ui', fragmentName),
})

export const addConsigneePopupActions = popup('addConsigneePopup')
export const bulkStopCancellationPopupActions = popup('bulkStopCancellationPopup')
export const clearQueuePopupActions = popup('clearQueue')
export const cloneStopPopupActions = popup('cloneStopPopup')
export const consignedSkuManagementPopupActions = popup('consignedSkuManagementPopup')
export const countdownPopupActions = popup('countdownPopup')
export const finishHosPopupActions = popup('finishHosPopup')
export const forroPopupActions = popup('forroPopup')
export const helperAssignmentPopupActions = popup('helperAssignmentPopup')
export const helperLoginPopupActions = popup('helperLoginPopup')
export const helperUnassignmentPopupActions = popup('helperUnassignmentPopup')
export const hosCountdownPopupActions = popup('hosCountdownPopup')
export const leaveDCPopupActions = popup('leaveDCPopup')
export const leavePhotoAlbumPopupActions = popup('leavePhotoAlbumPopup')
export const onBoardPopupActions = popup('onBoardPopup')
export const reopenRoutePopupActions = popup('reopenRoutePopup')
export const requestLoadingPopupActions = popup('requestLoadingPopup')
export const requestLoadingErrorPopupActions = popup('requestLoadingErrorPopup')
export const rescheduleStopPopupActions = popup('rescheduleStopPopup')
export const routeAssignmentPopupActions = popup('routeAssignmentPopup')
export const startHOSPopupActions = popup('startHOSPopup')
export const selfBillingPopupActions = popup('selfBillingPopup')
export const requestBillingPopupActions = popup('requestBillingPopup')
export const documentInvoicePopupActions = popup('documentInvoicePopup')
export const fixAmountsPopup = popup('fixAmountsPopup')
export const bankCheckPopup = popup('bankCheckPopup')
export const pendingPrintStopPopupActions = popup('pendingPrintStopPopup')
export const confirmApprovalPopupActions = popup('confirmApprovalPopup')
export const sendEmailPopupActions = popup('sendEmailPopup')
export const instructionsPopupActions = popup('instructionsPopup')
export const pendingStockReportPopupActions = popup('pendingStockReportPopup')
