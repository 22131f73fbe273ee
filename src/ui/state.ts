import type { PopupFragment } from '../fragments/popup'
import type { Id, Time } from '../server/records'
import type { NavigationStack } from './navigation'
import type * as popups from './popups'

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
  /** When the driver tapped what is counted down to: that has happened then, however long the phone slept since. */
  readonly tapTime?: Time
  readonly partialPaymentDialogData: PartialPaymentDialogData
  /** What is typed for a new consignee. */
  readonly consigneePopup: Consignee
  /** A picture as a data URL. */
  readonly consigneeSignature?: string
  readonly shouldShowSignatureComponent: boolean
  readonly startsWithRating: boolean
  readonly selectedProductList: Selection
  readonly isBottomSearchFocused: boolean
  readonly isReorderStopsBottomSearchFocused: boolean
  readonly reorderingPendingStopsByList: boolean
}
