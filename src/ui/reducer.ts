import { createPopupFragmentReducer, type PopupFragment } from '../fragments/popup'
import { setterCases } from '../fragments/setters'
import { mergeStored } from '../persistence/record'
import type { Id } from '../server/records'
import { createReducer, on, replaceOn, within } from '../store/reducer'
import {
  CHANGE_CONSIGNEE_POPUP,
  CHANGE_HOS_SUMMARY_SELECTION,
  CHANGE_MILEAGE_REPORT_SELECTION,
  CHANGED_PARTIAL_PAYMENT,
  CONSIGNEE_STOPPED_SIGNING,
  OPENED_PARTIAL_PAYMENT_DIALOG,
  RESET_UI,
  SELECT_SKU_TO_PICKUP,
  SET_ROW_INDEX_SELECTED_TO_REORDER,
  UPDATE_HOS_TIMER,
} from './actions'
import {
  DEFAULT_FORRO_POPUP_COUNTDOWN,
  DEFAULT_HOS_POPUP_COUNTDOWN,
  DEFAULT_POPUP_COUNTDOWN,
} from './constants'
import type { NavigationStack } from './navigation'
import { nextStack } from './nextStack'
import { pages } from './pages'
import * as popups from './popups'
import * as setters from './setters'

export type PopupKey = (typeof popups)[keyof typeof popups]['key']
/** A dialog that was never used has no state. */
type PopupStates = { readonly [Key in PopupKey]?: PopupFragment<popups.PopupDataOf<Key>> }

/** Row, or product, by its index or id; what is missing isn't selected. */
type Selection = Readonly<Record<string, boolean>>

/** Empty while the dialog is closed. */
export interface PartialPaymentDialogData {
  readonly transactionId?: Id
  readonly amount?: number
  readonly paymentDocument?: string
  readonly paymentDocumentCheck?: string
  readonly paymentDocumentHasError?: boolean
  readonly paymentDocumentCheckHasError?: boolean
  readonly showPaymentDocument?: string
  readonly optionPaymentMethodSelected?: Id | string
  readonly documentMask?: string
  readonly documentSize?: number
}

export interface Consignee {
  readonly jobTitle: string
  readonly name: string
}

/** What the screens need that says nothing about the route or the driver. */
export interface UiState extends PopupStates {
  readonly navigationStack: NavigationStack
  readonly isNavigating: boolean
  readonly isSideMenuOpen: boolean
  readonly isBottomMenuOpen: boolean
  readonly isBackButtonEnabled: boolean
  /** The tour hasn't been finished yet. */
  readonly isFirstTime: boolean
  readonly currentOnBoardSwipeIndex: number
  readonly routeAtAGlanceTab: number
  readonly isOnLoadAuditTab: boolean
  readonly stockPageTab: number
  readonly stopListTab: number
  readonly addOrderTab: number
  readonly stopArrivalDetailsView: number
  readonly currentTransportBarcodeSwipeIndex: number
  readonly isRouteSelectionDateDialogOpen: boolean
  readonly isGroupByDialogOpen: boolean
  readonly isHosSummaryPopoverOpen: boolean
  readonly isMileageReportPopoverOpen: boolean
  readonly hosSummaryGroupListSelection: Selection
  /** At most one. */
  readonly mileageReportGroupListSelection: Selection
  readonly startDutyPopupVisible: boolean
  /** Minutes since `startHosTime`, as the dialog of the running event shows them. */
  readonly hosTime: number
  /** In ms since 1970. */
  readonly startHosTime: number
  /** Seconds that are left on the dialog that counts down; all three of them share it. */
  readonly countdownTime: number
  readonly partialPaymentDialogData: PartialPaymentDialogData
  /** What is typed for a new consignee. */
  readonly consigneePopup: Consignee
  readonly isConsigneeSigning: boolean
  /** A picture as a data URL. */
  readonly consigneeSignature?: string
  readonly shouldShowSignatureComponent: boolean
  readonly selectedProductList: Selection
  readonly isBottomSearchFocused: boolean
  readonly canFocusToLocationNearListSearchInput: boolean
  readonly isReorderStopsBottomSearchFocused: boolean
  readonly reorderingPendingStopsByList: boolean
  /** -1 for none. */
  readonly rowIndexSelectedToReorder: number
}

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
  isConsigneeSigning: false,
  shouldShowSignatureComponent: true,
  selectedProductList: {},
  isBottomSearchFocused: false,
  canFocusToLocationNearListSearchInput: false,
  isReorderStopsBottomSearchFocused: false,
  reorderingPendingStopsByList: false,
  rowIndexSelectedToReorder: -1,
}

/** How long each of the dialogs that count down does so. */
const countdowns = [
  { dialog: popups.countdownPopupActions, seconds: DEFAULT_POPUP_COUNTDOWN },
  { dialog: popups.hosCountdownPopupActions, seconds: DEFAULT_HOS_POPUP_COUNTDOWN },
  { dialog: popups.forroPopupActions, seconds: DEFAULT_FORRO_POPUP_COUNTDOWN },
]

const popupCases = Object.values(popups).flatMap(actions =>
  within<UiState, PopupKey>(actions.key, createPopupFragmentReducer(actions)),
)

const MINUTE = 60_000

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
      ui.countdownTime = seconds
    }),
  ),
  on(popups.startHOSPopupActions.SAVE_POPUP_DATA, (ui, _, { at = 0 }) => {
    ui.startHosTime = at
    ui.hosTime = 0
  }),
  on(UPDATE_HOS_TIMER, (ui, eventTime, { at = 0 }) => {
    if (eventTime) ui.startHosTime = Date.parse(eventTime)
    ui.hosTime = Math.round(Math.abs(at - ui.startHosTime) / MINUTE)
  }),

  on(CHANGE_HOS_SUMMARY_SELECTION, (ui, { index, value }) => {
    ui.hosSummaryGroupListSelection[index] = value
  }),
  on(CHANGE_MILEAGE_REPORT_SELECTION, (ui, { index, value = false }) => {
    ui.mileageReportGroupListSelection = index === undefined ? {} : { [index]: value }
  }),

  on(OPENED_PARTIAL_PAYMENT_DIALOG, (ui, { transaction, amount = 0 }) => {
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
    ui.isConsigneeSigning = false
    ui.consigneeSignature = signature
  }),

  on(SELECT_SKU_TO_PICKUP, (ui, id) => {
    ui.selectedProductList[id] = !ui.selectedProductList[id]
  }),
  on(SET_ROW_INDEX_SELECTED_TO_REORDER, (ui, { rowIndex }) => {
    ui.rowIndexSelectedToReorder = rowIndex
  }),
)

/** A helper's password is never stored. */
export function toStored({ helperLoginPopup, ...ui }: UiState): unknown {
  if (!helperLoginPopup) return ui
  const { password: _, ...withoutPassword } = helperLoginPopup
  return { ...ui, helperLoginPopup: withoutPassword }
}

const pageNames: ReadonlySet<string> = new Set(Object.values(pages))

/** A page that was open may be one that this version of the app doesn't have. */
export function restore(initial: UiState, stored: unknown): UiState {
  const ui = mergeStored(initial, stored)
  const navigationStack = ui.navigationStack.filter(({ component }) => pageNames.has(component))
  return { ...ui, navigationStack: navigationStack.length > 0 ? navigationStack : initial.navigationStack }
}

declare module '../store/state' {
  interface RootState {
    readonly ui: ReturnType<typeof reducer>
  }
}
