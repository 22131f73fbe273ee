/*
 * Declares the UI actions that merely put values into fields of the `ui` state. `sets` takes an
 * action type and either an object of fixed values or the name of one field, whose value the
 * caller then passes. The reducer turns these exports into cases through `setterCases`, so a new
 * one needs no further code there. Changes that depend on the previous state or the action's time
 * have their own cases in the reducer.
 */
import { createSetters } from '../fragments/setters'
import type { UiState } from './state'

// This file exports setters and nothing else: the reducer takes them all.
const sets = createSetters<UiState>('ui')

/** A page transition is running: buttons take no taps until it has ended. */
export const startNav = sets('NAV_STARTED', { isNavigating: true })
/**
 * Also sent by `routine.ts`, after a second or after stored state is loaded, if the transition is
 * still marked as running.
 */
export const finishNav = sets('NAV_FINISHED', { isNavigating: false })
/**
 * Takes the value, so `allowBackButton(false)` forbids it again.
 */
export const allowBackButton = sets('ALLOWED_BACK_BUTTON', 'isBackButtonEnabled')

export const openSideMenu = sets('OPENED_SIDE_MENU', { isSideMenuOpen: true })
export const closeSideMenu = sets('CLOSED_SIDE_MENU', { isSideMenuOpen: false })
export const openBottomMenu = sets('OPENED_BOTTOM_MENU', { isBottomMenuOpen: true })
export const closeBottomMenu = sets('CLOSED_BOTTOM_MENU', { isBottomMenuOpen: false })

/**
 * The flag survives `resetUi`, so the next driver on the phone doesn't get the tour again.
 */
export const finishOnBoardPage = sets('FINISH_ONBOARD_PAGE', { isFirstTime: false })
/**
 * Resets the index as well; otherwise the tour would come back at the page where it was left.
 */
export const restoreFirstTime = sets('RESTORE_FIRST_TIME', { isFirstTime: true, currentOnBoardSwipeIndex: 0 })
export const setCurrentOnBoardSwipeIndex = sets('SET_ONBOARD_SWIPE_INDEX', 'currentOnBoardSwipeIndex')

export const setRouteAtAGlanceTab = sets('SET_ROUTE_AT_A_GLANCE_TAB', 'routeAtAGlanceTab')
export const setIsOnLoadAuditTab = sets('SET_IS_ON_LOAD_AUDIT_TAB', 'isOnLoadAuditTab')
export const setStockPageTab = sets('SET_STOCK_PAGE_TAB', 'stockPageTab')
/**
 * Unlike the page of the tour, the tab goes back to 0 at a logout.
 */
export const setStopListTab = sets('SET_STOP_LIST_TAB', 'stopListTab')
export const setAddOrderTab = sets('SET_ADD_ORDER_TAB', 'addOrderTab')
export const setStopArrivalDetailsView = sets('SET_STOP_ARRIVAL_DETAILS_VIEW', 'stopArrivalDetailsView')
export const setTransportBarcodeSwipeIndex = sets(
  'SET_TRANSPORT_BARCODE_SWIPE_INDEX',
  'currentTransportBarcodeSwipeIndex',
)
/**
 * Sets the same field as the setter above, with the first position fixed.
 */
export const resetTransportBarcodeSwipeIndex = sets('RESET_TRANSPORT_BARCODE_SWIPE_INDEX', {
  currentTransportBarcodeSwipeIndex: 0,
})

export const openRouteSelectionDateDialog = sets('OPENED_ROUTE_SELECTION_DATE_DIALOG', {
  isRouteSelectionDateDialogOpen: true,
})
export const closeRouteSelectionDateDialog = sets('CLOSED_ROUTE_SELECTION_DATE_DIALOG', {
  isRouteSelectionDateDialogOpen: false,
})
export const openGroupByDialog = sets('OPENED_GROUP_BY_DIALOG', { isGroupByDialogOpen: true })
export const closeGroupByDialog = sets('CLOSED_GROUP_BY_DIALOG', { isGroupByDialogOpen: false })

export const showHosSummaryPopover = sets('SHOW_HOS_SUMMARY_POPOVER', { isHosSummaryPopoverOpen: true })
/**
 * Hides the popover only: the selected rows stay until `cleanHosSummarySelection`.
 */
export const hideHosSummaryPopover = sets('HIDE_HOS_SUMMARY_POPOVER', { isHosSummaryPopoverOpen: false })
/**
 * Unselects all rows together. The mileage report needs no such setter, as
 * `changeMileageReportSelection()` without a day does that.
 */
export const cleanHosSummarySelection = sets('CLEAN_HOS_SUMMARY_SELECTION', {
  hosSummaryGroupListSelection: {},
})
export const showMileageReportPopover = sets('SHOW_MILEAGE_REPORT_POPOVER', {
  isMileageReportPopoverOpen: true,
})
export const hideMileageReportPopover = sets('HIDE_MILEAGE_REPORT_POPOVER', {
  isMileageReportPopoverOpen: false,
})

export const showStartDutyPopup = sets('SHOWED_START_DUTY_POPUP', { startDutyPopupVisible: true })
export const closeStartDutyPopup = sets('CLOSED_START_DUTY_POPUP', { startDutyPopupVisible: false })
/**
 * The caller works out the seconds that are left; the reducer only supplies the first value, when
 * a dialog is shown.
 */
export const updateCountdownPopup = sets('UPDATE_COUNTDOWN_TIME', 'countdownTime')
/** The countdown came up by itself. */
export const forgetTapTime = sets('FORGOT_TAP_TIME', { tapTime: undefined })

/**
 * Drops what was typed along with the transaction, so nothing of it is left for the next payment.
 */
export const closePartialPaymentDialog = sets('CLOSED_PARTIAL_PAYMENT_DIALOG', {
  partialPaymentDialogData: {},
})

/**
 * Removes the old picture first, so that it can't pass for the new signature while that is being
 * drawn.
 */
export const consigneeStartedSigning = sets('CONSIGNEE_STARTED_SIGNING', {
  consigneeSignature: undefined,
})
/**
 * Clears the signature with the name and job title, as it belongs to the same person. Whether the
 * dialog is visible lies in its own slice and isn't touched.
 */
export const resetDataAddConsigneePopup = sets('RESET_ADD_CONSIGNEE_POPUP_DATA', {
  consigneePopup: { jobTitle: '', name: '' },
  consigneeSignature: undefined,
})
export const showSignatureComponent = sets('SHOW_SIGNATURE_COMPONENT', { shouldShowSignatureComponent: true })
export const hideSignatureComponent = sets('HIDE_SIGNATURE_COMPONENT', {
  shouldShowSignatureComponent: false,
})
/** Whoever comes for the rating finds it first; all others come for the signature. */
export const startWithRating = sets('START_WITH_RATING', { startsWithRating: true })
/**
 * This is also the initial value, so only a start with the rating has to be asked for.
 */
export const startWithSignature = sets('START_WITH_SIGNATURE', { startsWithRating: false })

/**
 * The action speaks of the list's height, but what is kept is whether the search has the focus.
 */
export const setFullAddStopBottomListHeight = sets('SET_FULL_ADD_STOP_BOTTOM_LIST_HEIGHT', {
  isBottomSearchFocused: true,
})
export const setDefaultAddStopBottomListHeight = sets('SET_DEFAULT_ADD_STOP_BOTTOM_LIST_HEIGHT', {
  isBottomSearchFocused: false,
})
/**
 * Has a flag of its own, so the list for adding stops isn't affected.
 */
export const setFullReorderStopsBottomListHeight = sets('SET_FULL_REORDER_STOPS_BOTTOM_LIST_HEIGHT', {
  isReorderStopsBottomSearchFocused: true,
})
export const setDefaultReorderStopsBottomListHeight = sets('SET_DEFAULT_REORDER_STOPS_BOTTOM_LIST_HEIGHT', {
  isReorderStopsBottomSearchFocused: false,
})
export const enableReorderPendingStopsByList = sets('ENABLE_REORDER_PENDING_STOPS_BY_LIST', {
  reorderingPendingStopsByList: true,
})
export const disableReorderPendingStopsByList = sets('DISABLE_REORDER_PENDING_STOPS_BY_LIST', {
  reorderingPendingStopsByList: false,
})

/**
 * Empties the whole selection, whereas `SELECT_SKU_TO_PICKUP` toggles one product.
 */
export const resetSelectedSkuPickup = sets('RESET_SELECTED_SKU_PICKUP', { selectedProductList: {} })
