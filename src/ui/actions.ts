import type { Id } from '../server/records'
import { type ActionType, action } from '../store/action'
import { createRequestActionSet } from '../store/requestActionSet'
import { consignedSkuManagementPopupActions } from './popups'
import { finishNav, finishOnBoardPage, openSideMenu, startNav, updateCountdownPopup } from './setters'
import type { Consignee, PartialPaymentDialogData } from './state'

export * from './navigation'
export * from './popups'
export * from './setters'

export const NAV_STARTED = startNav.type
export const NAV_FINISHED = finishNav.type
export const OPENED_SIDE_MENU = openSideMenu.type
export const FINISH_ONBOARD_PAGE = finishOnBoardPage.type
export const UPDATE_COUNTDOWN_TIME = updateCountdownPopup.type

/** Back to the first state, but for what outlives a logout. */
export const RESET_UI = 'ui/RESET_UI' as ActionType
export const resetUi = action(RESET_UI)

/** The driver wants to go back; what that does depends on what is open. */
export const ANNOUNCE_POP_NAVIGATION = 'ui/ANNOUNCE_POP_NAVIGATION' as ActionType
export const announcePopNavigation = action(ANNOUNCE_POP_NAVIGATION)

/** A tap on the side menu's logo. */
export const SEND_DIAGNOSTIC = 'ui/SEND_DIAGNOSTIC' as ActionType
export const sendDiagnostic = action(SEND_DIAGNOSTIC)

/** Carries the typed key of the route, if any. */
export const ROUTE_LOAD_SUBMITTED = 'ui/ROUTE_LOAD_SUBMITTED' as ActionType<string | undefined>
export const submitRouteLoad = action(ROUTE_LOAD_SUBMITTED)

export const COPY_TEXT_CLIPBOARD = 'ui/COPY_TEXT_CLIPBOARD' as ActionType<{ readonly text: string }>
export const copyTextClipboard = action(COPY_TEXT_CLIPBOARD, (text: string) => ({ text }))

/** Answers the start of the external navigation app. */
export const GO_TO_WAZE_NAVIGATION = createRequestActionSet<unknown, unknown>('ui', 'GO_TO_WAZE_NAVIGATION')

interface RowSelection {
  readonly index: number
  readonly value: boolean
}

export const CHANGE_HOS_SUMMARY_SELECTION = 'ui/CHANGE_HOS_SUMMARY_SELECTION' as ActionType<RowSelection>
export const changeHosSummarySelection = action(
  CHANGE_HOS_SUMMARY_SELECTION,
  (index: number, value: boolean) => ({ index, value }),
)

/** Closes the row that was open. Without a row it only does that. */
export const CHANGE_MILEAGE_REPORT_SELECTION = 'ui/CHANGE_MILEAGE_REPORT_SELECTION' as ActionType<
  Partial<RowSelection>
>
export const changeMileageReportSelection = action(
  CHANGE_MILEAGE_REPORT_SELECTION,
  (index?: number, value?: boolean) => ({ index, value }),
)

/** Counts the minutes anew; with the time of an event, from there on. */
export const UPDATE_HOS_TIMER = 'ui/UPDATE_HOS_TIMER' as ActionType<string | undefined>
export const updateHosTimer = action(UPDATE_HOS_TIMER)

export const OPENED_PARTIAL_PAYMENT_DIALOG = 'ui/OPENED_PARTIAL_PAYMENT_DIALOG' as ActionType<{
  readonly transaction: Id
  readonly amount?: number
}>
export const openPartialPaymentDialog = action(
  OPENED_PARTIAL_PAYMENT_DIALOG,
  (transaction: Id, amount?: number) => ({ transaction, amount }),
)

/** Some of what the partial-payment dialog holds has changed. */
export const CHANGED_PARTIAL_PAYMENT = 'ui/CHANGED_PARTIAL_PAYMENT' as ActionType<PartialPaymentDialogData>
export const changPartialPaymentData = action(CHANGED_PARTIAL_PAYMENT, (amount: number) => ({ amount }))
export const changePaymentParcialDialogData = action(
  CHANGED_PARTIAL_PAYMENT,
  <Field extends keyof PartialPaymentDialogData>(field: Field, value: PartialPaymentDialogData[Field]) => ({
    [field]: value,
  }),
)
export const changePaymentMethodAndUpdateShowInfo = action(
  CHANGED_PARTIAL_PAYMENT,
  (
    optionPaymentMethodSelected: PartialPaymentDialogData['optionPaymentMethodSelected'],
    showPaymentDocument: PartialPaymentDialogData['showPaymentDocument'],
    documentSize: number = 0,
    documentMask?: string,
  ) => ({ optionPaymentMethodSelected, showPaymentDocument, documentSize, documentMask }),
)

export const changeLoanSkuPopupData = consignedSkuManagementPopupActions.savePopUpData

export const CHANGE_CONSIGNEE_POPUP = 'ui/CHANGE_CONSIGNEE_POPUP' as ActionType<Partial<Consignee>>
export const changeConsigneeJobTitlePopup = action(CHANGE_CONSIGNEE_POPUP, (jobTitle: string) => ({
  jobTitle,
}))
export const changeConsigneePopupName = action(CHANGE_CONSIGNEE_POPUP, (name: string) => ({ name }))

/** Carries the signature, or nothing when the pad was wiped. */
export const CONSIGNEE_STOPPED_SIGNING = 'ui/CONSIGNEE_STOPPED_SIGNING' as ActionType<string | undefined>
export const consigneeStoppedSigning = action(CONSIGNEE_STOPPED_SIGNING)

/** Selects a product, or takes the selection back. */
export const SELECT_SKU_TO_PICKUP = 'ui/SELECT_SKU_TO_PICKUP' as ActionType<Id>
export const selectSkuToPickup = action(SELECT_SKU_TO_PICKUP)
