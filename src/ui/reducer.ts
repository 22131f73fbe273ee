/*
 * Holds the state of the screens and dialogs, and decides what of it is stored and brought back.
 * Plain assignments come from `setters.ts` and the dialogs' own slices from `popups.ts`; the cases
 * written out here need the action's time, its payload or the previous state. Cases made with `on`
 * change the state they're given, while `replaceOn` returns a new one. `toStored` and `restore`
 * are the two ends of persistence.
 */
import { createPopupFragmentReducer } from '../fragments/popup'
import { setterCases } from '../fragments/setters'
import { mergeStored } from '../persistence/record'
import { timeText } from '../platform/clock'
import { createReducer, on, replaceOn, within } from '../store/reducer'
import { unlessTest } from '../util/timings'
import {
  CHANGE_CONSIGNEE_POPUP,
  CHANGE_HOS_SUMMARY_SELECTION,
  CHANGE_MILEAGE_REPORT_SELECTION,
  CHANGED_PARTIAL_PAYMENT,
  CONSIGNEE_STOPPED_SIGNING,
  OPENED_PARTIAL_PAYMENT_DIALOG,
  RESET_UI,
  SELECT_SKU_TO_PICKUP,
  UPDATE_HOS_TIMER,
} from './actions'
import { nextStack } from './nextStack'
import { pages } from './pages'
import * as popups from './popups'
import * as setters from './setters'
import type { PopupKey, UiState } from './state'

// How long the dialogs that act by themselves give the driver to say no, in seconds.
const DEFAULT_POPUP_COUNTDOWN = unlessTest(5, 1)
const DEFAULT_HOS_POPUP_COUNTDOWN = unlessTest(15, 1)
const DEFAULT_FORRO_POPUP_COUNTDOWN = unlessTest(30, 1)

/**
 * Besides the start, this is what `RESET_UI` goes back to and what `restore` falls back on.
 * Dialogs have no key here, so a reset removes their state altogether.
 */
export const initialState: UiState = {
  navigationStack: nextStack.initialState,
  isNavigating: false,
  isSideMenuOpen: false,
  isBottomMenuOpen: false,
  isBackButtonEnabled: false,
  isFirstTime: true,
  currentOnBoardSwipeIndex: 0,
  routeAtAGlanceTab: 0,
  isOnLoadAuditTab: false,
  stockPageTab: 0,
  stopListTab: 0,
  addOrderTab: 0,
  stopArrivalDetailsView: 0,
  currentTransportBarcodeSwipeIndex: 0,
  isRouteSelectionDateDialogOpen: false,
  isGroupByDialogOpen: false,
  isHosSummaryPopoverOpen: false,
  isMileageReportPopoverOpen: false,
  hosSummaryGroupListSelection: {},
  mileageReportGroupListSelection: {},
  startDutyPopupVisible: false,
  hosTime: 0,
  startHosTime: 0,
  countdownTime: DEFAULT_POPUP_COUNTDOWN,
  partialPaymentDialogData: {},
  consigneePopup: { jobTitle: '', name: '' },
  shouldShowSignatureComponent: true,
  startsWithRating: false,
  selectedProductList: {},
  isBottomSearchFocused: false,
  isReorderStopsBottomSearchFocused: false,
  reorderingPendingStopsByList: false,
}

/** How long each of the dialogs that count down does so. */
const countdowns = [
  { dialog: popups.countdownPopupActions, seconds: DEFAULT_POPUP_COUNTDOWN },
  { dialog: popups.hosCountdownPopupActions, seconds: DEFAULT_HOS_POPUP_COUNTDOWN },
  { dialog: popups.forroPopupActions, seconds: DEFAULT_FORRO_POPUP_COUNTDOWN },
]

/**
 * Each export of `popups.ts` gets its reducer here, under its own `key`. A new dialog therefore
 * needs no case, but that module must export no other runtime values.
 */
const popupCases = Object.values(popups).flatMap(actions =>
  within<UiState, PopupKey>(actions.key, createPopupFragmentReducer(actions)),
)

const MINUTE = 60_000

/**
 * `RESET_UI` lists the fields that survive a logout; a field that is added to the state is cleared
 * unless it's named there too.
 */
export const reducer = createReducer<UiState>(
  initialState,
  within('navigationStack', nextStack),
  popupCases,
  setterCases(setters),

  replaceOn(RESET_UI, ui => ({
    ...initialState,
    navigationStack: ui.navigationStack,
    isNavigating: ui.isNavigating,
    isBackButtonEnabled: ui.isBackButtonEnabled,
    isFirstTime: ui.isFirstTime,
    currentOnBoardSwipeIndex: ui.currentOnBoardSwipeIndex,
  })),

  countdowns.map(({ dialog, seconds }) =>
    on(dialog.SHOWED_POPUP, ui => {
      // Set at each showing because the dialogs share the field: one that was left at 3 would
      // otherwise make the next start at 3.
      ui.countdownTime = seconds
    }),
  ),
  on(
    [popups.countdownPopupActions, popups.hosCountdownPopupActions].map(({ SHOWED_POPUP }) => SHOWED_POPUP),
    (ui, _, { at = 0 }) => {
      // The forro dialog also counts down, but leaves the tap time as it was.
      ui.tapTime = timeText(at)
    },
  ),
  on(popups.startHOSPopupActions.SAVE_POPUP_DATA, (ui, _, { at = 0 }) => {
    ui.startHosTime = at
    ui.hosTime = 0
  }),
  on(UPDATE_HOS_TIMER, (ui, eventTime, { at = 0 }) => {
    // Has to come before the next line, which measures from it. Without an event time the earlier
    // start stays.
    if (eventTime) ui.startHosTime = Date.parse(eventTime)
    // Rounds to the nearest minute: 89 s give 1, 90 s give 2. A start that lies after `at` still
    // gives a positive number.
    ui.hosTime = Math.round(Math.abs(at - ui.startHosTime) / MINUTE)
  }),

  on(CHANGE_HOS_SUMMARY_SELECTION, (ui, { index, value }) => {
    ui.hosSummaryGroupListSelection[index] = value
  }),
  on(CHANGE_MILEAGE_REPORT_SELECTION, (ui, { index, value = false }) => {
    // A new object drops the day that was open: after day 1, opening day 2 leaves `{ 2: true }`.
    ui.mileageReportGroupListSelection = index === undefined ? {} : { [index]: value }
  }),

  on(OPENED_PARTIAL_PAYMENT_DIALOG, (ui, { transaction, amount = 0 }) => {
    // Replaces the whole object, so that error flags, mask and size of an earlier payment don't
    // linger.
    ui.partialPaymentDialogData = {
      transactionId: transaction,
      amount,
      paymentDocument: '',
      paymentDocumentCheck: '',
      showPaymentDocument: '',
      optionPaymentMethodSelected: 0,
    }
  }),
  on(CHANGED_PARTIAL_PAYMENT, (ui, changes) => {
    Object.assign(ui.partialPaymentDialogData, changes)
  }),

  on(CHANGE_CONSIGNEE_POPUP, (ui, changes) => {
    Object.assign(ui.consigneePopup, changes)
  }),
  on(CONSIGNEE_STOPPED_SIGNING, (ui, signature) => {
    ui.consigneeSignature = signature
  }),

  on(SELECT_SKU_TO_PICKUP, (ui, id) => {
    // An id that is missing counts as not selected, so the first tap gives `true`; the second
    // leaves the id with `false`.
    ui.selectedProductList[id] = !ui.selectedProductList[id]
  }),
)

/** A helper's password is never stored. */
export function toStored({ helperLoginPopup, ...ui }: UiState): unknown {
  if (!helperLoginPopup) return ui
  // Makes a copy: the dialog in the store keeps its password while it's in use.
  const { password: _, ...withoutPassword } = helperLoginPopup
  return { ...ui, helperLoginPopup: withoutPassword }
}

const pageNames: ReadonlySet<string> = new Set(Object.values(pages))

/** A page that was open may be one that this version of the app doesn't have. */
export function restore(initial: UiState, stored: unknown): UiState {
  const ui = mergeStored(initial, stored)
  const navigationStack = ui.navigationStack.filter(({ component }) => pageNames.has(component))
  // `getCurrentNavigation` relies on at least one page, so an empty stack must not get through.
  return { ...ui, navigationStack: navigationStack.length > 0 ? navigationStack : initial.navigationStack }
}

declare module '../store/state' {
  interface RootState {
    readonly ui: ReturnType<typeof reducer>
  }
}
