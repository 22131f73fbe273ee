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

/** `key` is where the dialog's state lies: it's stored, and never changes. */
const popup = <Key extends string>(key: Key, asksAboutRoute = false) => ({
  key,
  asksAboutRoute,
  ...createPopupFragmentActions<PopupDataOf<Key>>('ui', key),
})
/** It goes with the route, which the office may have ended while it was open. */
const routePopup = <Key extends string>(key: Key) => popup(key, true)

export const addConsigneePopupActions = popup('addConsigneePopup')
export const bulkStopCancellationPopupActions = routePopup('bulkStopCancellationPopup')
export const clearQueuePopupActions = popup('clearQueue')
export const cloneStopPopupActions = routePopup('cloneStopPopup')
export const consignedSkuManagementPopupActions = popup('consignedSkuManagementPopup')
export const countdownPopupActions = routePopup('countdownPopup')
export const finishHosPopupActions = popup('finishHosPopup')
export const forroPopupActions = routePopup('forroPopup')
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
export const rescheduleStopPopupActions = routePopup('rescheduleStopPopup')
export const routeAssignmentPopupActions = popup('routeAssignmentPopup')
export const startHOSPopupActions = popup('startHOSPopup')
export const selfBillingPopupActions = routePopup('selfBillingPopup')
export const requestBillingPopupActions = routePopup('requestBillingPopup')
export const documentInvoicePopupActions = popup('documentInvoicePopup')
export const fixAmountsPopup = popup('fixAmountsPopup')
export const bankCheckPopup = popup('bankCheckPopup')
export const pendingPrintStopPopupActions = popup('pendingPrintStopPopup')
export const confirmApprovalPopupActions = popup('confirmApprovalPopup')
export const sendEmailPopupActions = popup('sendEmailPopup')
export const instructionsPopupActions = popup('instructionsPopup')
export const pendingStockReportPopupActions = routePopup('pendingStockReportPopup')
