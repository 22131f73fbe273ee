/*
 * Reads the `ui` state for the screens. Most selectors come from `field`, which returns a value
 * just as it's stored; the others look into the navigation stack, a selection or the data of the
 * bank check dialog, and supply a default where something may be missing. The dialogs' own
 * selectors are exported again from here, so that callers need only this module.
 */
import { createSelector } from 'reselect'
import type { OrderPaymentRecord } from '../server/records'
import type { RootState } from '../store/state'
import type { NavigationEntry } from './navigation'
import type { PageName } from './pages'
import { bankCheckPopupSelectors } from './popupSelectors'
import type { UiState } from './state'

export * from './popupSelectors'

/**
 * The name's literal type decides the result's type. No memoizing is needed, as the stored
 * reference itself is returned and changes only with the field.
 */
const field =
  <Field extends keyof UiState>(name: Field) =>
  (state: RootState): UiState[Field] =>
    state.ui[name]

export const getNavigationStack = field('navigationStack')
/**
 * `map` makes a new array at each run; `createSelector` returns the same one for as long as the
 * stack is the same.
 */
export const getNavigationStackComponents = createSelector([getNavigationStack], stack =>
  stack.map(({ component }) => component),
)
/** The page on screen. */
export const getCurrentNavigation = (state: RootState) => getNavigationStack(state).at(-1) as NavigationEntry
/**
 * True if the page on screen is one of those given, so with none given it's false. The stack must
 * not be empty; `restore` sees to that for stored ones.
 */
export const isOnPage = (state: RootState, ...pages: readonly PageName[]): boolean =>
  pages.includes(getCurrentNavigation(state).component)
/** It may lie below others. */
export const isPageOpen = (state: RootState, page: PageName): boolean =>
  getNavigationStackComponents(state).includes(page)
/** The page below it, if there is one. */
export const getPreviousNavigation = (state: RootState) => getNavigationStack(state).at(-2)
/** The page was opened from the login page: it's about the login that is tried there, not about the last driver. */
export const isLoginBelow = (state: RootState) => getPreviousNavigation(state)?.component === 'LoginPage'
/**
 * True from `startNav` until `finishNav`, which `routine.ts` sends if the transition takes too
 * long.
 */
export const isNavigating = field('isNavigating')
export const isSideMenuOpen = field('isSideMenuOpen')
export const isBottomMenuOpen = field('isBottomMenuOpen')
export const isBackButtonEnabled = field('isBackButtonEnabled')

export const isFirstTime = field('isFirstTime')
export const getCurrentOnBoardSwipeIndex = field('currentOnBoardSwipeIndex')

export const getRouteAtAGlanceTab = field('routeAtAGlanceTab')
export const isOnLoadAuditTab = field('isOnLoadAuditTab')
export const getStockPageTab = field('stockPageTab')
export const getStopListTab = field('stopListTab')
export const getAddOrderTab = field('addOrderTab')
export const getStopArrivalDetailsView = field('stopArrivalDetailsView')
export const getCurrentTransportBarcodeSwipeIndex = field('currentTransportBarcodeSwipeIndex')

export const isRouteSelectionDateDialogOpen = field('isRouteSelectionDateDialogOpen')
export const isGroupByDialogOpen = field('isGroupByDialogOpen')

/**
 * Only the index is needed, so the props of a list row can be passed as they are.
 */
interface Row {
  readonly index: number
}
export const isHosSummaryPopoverOpen = field('isHosSummaryPopoverOpen')
const getHosSummaryGroupListSelection = field('hosSummaryGroupListSelection')
/**
 * A row that was never touched has no entry, hence the `false`.
 */
export const isHosSummarySelected = (state: RootState, { index }: Row) =>
  getHosSummaryGroupListSelection(state)[index] ?? false
export const isMileageReportPopoverOpen = field('isMileageReportPopoverOpen')
const getMileageReportGroupListSelection = field('mileageReportGroupListSelection')
export const isMileageReportSelected = (state: RootState, { index }: Row) =>
  getMileageReportGroupListSelection(state)[index] ?? false

export const getStartDutyPopupVisible = field('startDutyPopupVisible')
/**
 * Doesn't run by itself: it's worked out anew at each `UPDATE_HOS_TIMER`, and is 0 after the data
 * of the start dialog is saved.
 */
export const getHosTime = field('hosTime')
export const getCountdownTime = field('countdownTime')
/**
 * Showing one of the two countdowns that start from a tap sets it, so `forgetTapTime` has an
 * effect only when sent after that.
 */
export const getTapTime = field('tapTime')

export const getPartialPaymentDialogData = field('partialPaymentDialogData')

const getConsigneePopupData = field('consigneePopup')
export const getConsigneePopupJobtitle = (state: RootState) => getConsigneePopupData(state).jobTitle
export const getConsigneePopupName = (state: RootState) => getConsigneePopupData(state).name
/**
 * Undefined from the moment the consignee starts signing until the new picture is there.
 */
export const getConsigneeSignature = field('consigneeSignature')
export const shouldShowSignatureComponent = field('shouldShowSignatureComponent')
export const startsWithRating = field('startsWithRating')

/**
 * Ids that were tapped twice are still in it with `false`, so look at the values and don't count
 * the keys.
 */
export const getSelectedProductsList = field('selectedProductList')

export const isBottomSearchFocused = field('isBottomSearchFocused')
export const isReorderStopsBottomSearchFocused = field('isReorderStopsBottomSearchFocused')
export const isReorderingPendingStopsByList = field('reorderingPendingStopsByList')

const { getData: getBankCheck } = bankCheckPopupSelectors
/**
 * One shared object, so that the selector below returns the same reference each time. A literal
 * `{}` there would look like a change to whoever compares by reference.
 */
const noPayment: OrderPaymentRecord = {}
/**
 * Each field has its own fallback, since the dialog may have no data yet; `??` replaces only what
 * is missing.
 */
export const getCheckNumberPopupData = (state: RootState) => getBankCheck(state).checkNumber ?? ''
export const getBankCheckDueDatePopupData = (state: RootState) => getBankCheck(state).dueDate ?? ''
export const getBankCheckDueDatePopupErrors = (state: RootState) => getBankCheck(state).dueDateErrors ?? ''
export const getOrderPaymentInfoPopupData = (state: RootState) =>
  getBankCheck(state).orderPaymentInfo ?? noPayment
/**
 * `null` says that no bank is chosen, whereas the text fields fall back to an empty string.
 */
export const getBankOptionPopupData = (state: RootState) => getBankCheck(state).bank ?? null
