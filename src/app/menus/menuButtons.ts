import { requestApiCall } from '../../calls/connectivity/actions'
import {
  detailLevelIsLineItem,
  getAllowBreakAppointment,
  getAllowDocumentsByDriver,
  getAllowLunchAppointment,
  getAllowWaitAppointment,
  getDriverCanAddNewStops,
  getDriverCanReopenRoute,
  getEnableReasonsToCancelAStop,
  getInferDriveTimeBasedRouteActions,
  getPackagingLoanEnabled,
  getStartHosOnStartRoute,
} from '../../configuration/selectors'
import { hasCargoBillingInStopTypes } from '../../documents/selfBilling/entries'
import { openSelfBilling } from '../../documents/selfBilling/openSelfBilling'
import {
  BREAK_START,
  DRIVING_START,
  LUNCH_START,
  OFF_DUTY,
  ON_DUTY,
  WAIT_START,
} from '../../driver/constants'
import { isOnDuty } from '../../driver/selectors'
import type { icons } from '../../frame/icons'
import { countDownToHosEvent } from '../../hours/hosEvents'
import type { TextKey } from '../../i18n/messages'
import { takePicture } from '../../plugins/camera/album'
import { canTakePictures } from '../../plugins/camera/selectors'
import {
  arriveDestinationIfPossible,
  BULK_STOP_CANCEL_ALL,
  BULK_STOP_CANCEL_SELECTED,
  FETCH_ACCOUNT_TYPE,
  FETCH_LOCATION_ORGANIZATION,
  FETCH_LOCATION_TYPE,
  FETCH_SERVICE_TIME_TYPE,
  FETCH_TIME_WINDOW_TYPE,
  setBulkStopCancelType,
} from '../../route/actions'
import {
  getActiveRouteId,
  getLastStopIsDestination,
  getSavedLastCompletedRouteId,
  getStopsToBulkCancel,
  hasBulkStopSelection,
  hasDeliveredItemsFromSelectedStop,
  hasDepartedOrigin,
  hasOpenStops,
  hasPendingStops,
  hasPendingTransports,
  isDetails,
  isSelectedStopDone,
  isSelectedStopSpecial,
  isSelfBillingForwarded,
} from '../../route/selectors'
import { isBuiltOnTheGo } from '../../routeView/selectors'
import { openLoanPage } from '../../stock/loans/openLoanPage'
import { navigateToSelectedStop } from '../../stopService/arrival/directions'
import { askForEndingReason } from '../../stopService/endings/reasons'
import { getOffered } from '../../store/offered'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import {
  bulkStopCancellationPopupActions,
  pushNavigation,
  reopenRoutePopupActions,
  showPage,
} from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { openAddStopPage } from '../../workflow/newStop/addStop'
import { shouldShowHosButtons, shouldShowOffDutyButton } from './selectors'

type Condition = (state: RootState) => boolean

interface MenuButton {
  readonly key: string
  readonly icon: keyof typeof icons
  readonly label: TextKey
  readonly isOffered: Condition
  readonly tap: Sendable
}

/** Without a network what can be chosen comes later: nobody has to type the form again. */
const needed = { isNeeded: true }
const openAddLocationPage: Sendable = () => [
  requestApiCall('fetchAccountType', needed, FETCH_ACCOUNT_TYPE),
  requestApiCall('fetchLocationType', needed, FETCH_LOCATION_TYPE),
  requestApiCall('fetchTimeWindowType', needed, FETCH_TIME_WINDOW_TYPE),
  requestApiCall('fetchServiceTimeType', needed, FETCH_SERVICE_TIME_TYPE),
  requestApiCall('fetchLocationOrganization', needed, FETCH_LOCATION_ORGANIZATION),
  showPage('AddLocationPage'),
]

const cancelStops = (kind: Parameters<typeof setBulkStopCancelType>[0]): Sendable => [
  setBulkStopCancelType(kind),
  bulkStopCancellationPopupActions.showPopUp(),
]

const isListingStops: Condition = state => isOnPage(state, 'StopListPage') && hasDepartedOrigin(state)
const canAddStop: Condition = state =>
  !hasPendingStops(state) && !isSelfBillingForwarded(state) && getDriverCanAddNewStops(state)

const isOnStopPage: Condition = state => isOnPage(state, 'StopArrivalDetailsPage')
const canAddToStop: Condition = state =>
  isOnStopPage(state) &&
  !isSelectedStopDone(state) &&
  !isSelectedStopSpecial(state) &&
  detailLevelIsLineItem(state)
const canGiveUpStop: Condition = state =>
  isOnStopPage(state) &&
  !isDetails(state) &&
  !isSelectedStopSpecial(state) &&
  !hasDeliveredItemsFromSelectedStop(state)

const isUnderWay: Condition = state => canTakePictures(state) && !isOnPage(state, 'LoginPage')
const hasRoute: Condition = state => getActiveRouteId(state) !== undefined
const canPrint: Condition = state => !hasPendingStops(state) && getAllowDocumentsByDriver(state)

/** The "More" menu, in its order, for a driver on duty. */
export const menuButtons: readonly MenuButton[] = [
  {
    key: 'driving',
    icon: 'vl-driving',
    label: 'hos.driving.title',
    isOffered: state => shouldShowHosButtons(state) && !getInferDriveTimeBasedRouteActions(state),
    tap: countDownToHosEvent(DRIVING_START),
  },
  {
    key: 'lunch',
    icon: 'vl-lunch',
    label: 'hos.lunch.title',
    isOffered: state => shouldShowHosButtons(state) && Boolean(getAllowLunchAppointment(state)),
    tap: countDownToHosEvent(LUNCH_START),
  },
  {
    key: 'break',
    icon: 'vl-coffee',
    label: 'hos.break.title',
    isOffered: state => shouldShowHosButtons(state) && Boolean(getAllowBreakAppointment(state)),
    tap: countDownToHosEvent(BREAK_START),
  },
  {
    key: 'wait',
    icon: 'vl-stop',
    label: 'hos.wait',
    isOffered: state => shouldShowHosButtons(state) && Boolean(getAllowWaitAppointment(state)),
    tap: countDownToHosEvent(WAIT_START),
  },
  {
    key: 'helpers',
    icon: 'vl-helpers',
    label: 'helpers',
    isOffered: state => shouldShowHosButtons(state) && hasRoute(state) && !isOnPage(state, 'HelpersListPage'),
    tap: showPage('HelpersListPage'),
  },
  {
    key: 'off-duty',
    icon: 'vl-off-duty',
    label: 'hos.endWorkTime',
    isOffered: state =>
      shouldShowHosButtons(state) && !getStartHosOnStartRoute(state) && shouldShowOffDutyButton(state),
    tap: countDownToHosEvent(OFF_DUTY),
  },
  {
    key: 'arrive-at-dc',
    icon: 'vl-sidetruck',
    label: 'driver.arrivedc',
    isOffered: state => isListingStops(state) && (!getLastStopIsDestination(state) || isBuiltOnTheGo(state)),
    tap: arriveDestinationIfPossible(),
  },
  {
    // A customer of this load who wants it later keeps the list from leading to the next one.
    key: 'transport-selection',
    icon: 'vl-forklift-boxes',
    label: 'driver.transport.selection',
    isOffered: state => isListingStops(state) && hasPendingTransports(state),
    tap: showPage('TransportSelectionPage'),
  },
  {
    key: 'add-stop',
    icon: 'vl-add-stop',
    label: 'route.add.stop',
    isOffered: state => isListingStops(state) && canAddStop(state),
    tap: openAddStopPage,
  },
  {
    key: 'cancel-all-stops',
    icon: 'vl-cancel-all-stops',
    label: 'driver.cancel.all.stops',
    isOffered: state => isListingStops(state) && getStopsToBulkCancel(state).length > 0,
    tap: cancelStops(BULK_STOP_CANCEL_ALL),
  },
  {
    key: 'cancel-selected-stops',
    icon: 'vl-cancel-selected-stop',
    label: 'driver.cancel.selected.stops',
    isOffered: state =>
      isListingStops(state) &&
      hasPendingStops(state) &&
      hasBulkStopSelection(state) &&
      !getEnableReasonsToCancelAStop(state),
    tap: cancelStops(BULK_STOP_CANCEL_SELECTED),
  },
  {
    key: 'pickupProducts',
    icon: 'vl-pickup-materials',
    label: 'driver.pickup.productPickups',
    isOffered: state =>
      isOnPage(state, 'StopArrivalDetailsPage', 'StopArrivalItemDetailsPage') && !isDetails(state),
    tap: pushNavigation('PickupProductsPage'),
  },
  {
    key: 'loan-container',
    icon: 'vl-packaging-loan',
    label: 'driver.packaging.loan',
    isOffered: state => canAddToStop(state) && Boolean(getPackagingLoanEnabled(state)),
    tap: openLoanPage,
  },
  {
    key: 'add-order',
    icon: 'vl-box-white',
    label: 'driver.new.order',
    isOffered: canAddToStop,
    tap: pushNavigation('AddOrderPage'),
  },
  {
    key: 'cancelStop',
    icon: 'vl-cancel-stop',
    label: 'stop.cancel',
    isOffered: state => isOnStopPage(state) && isDetails(state) && !isSelectedStopDone(state),
    tap: askForEndingReason('CanceledReasonSelectionPage'),
  },
  {
    key: 'navigation',
    icon: 'vl-path',
    label: 'menu.stop.navigation',
    isOffered: state => isOnStopPage(state) && isDetails(state),
    tap: navigateToSelectedStop,
  },
  {
    key: 'redeliver',
    icon: 'vl-redeliver',
    label: 'stop.redelivery',
    isOffered: canGiveUpStop,
    tap: askForEndingReason('RedeliveryReasonSelectionPage'),
  },
  {
    key: 'undeliver',
    icon: 'vl-undeliverable',
    label: 'status.undeliverable',
    isOffered: canGiveUpStop,
    tap: askForEndingReason('UndeliverableReasonSelectionPage'),
  },
  {
    key: 'route-review',
    icon: 'vl-review-route',
    label: 'route.reopen',
    isOffered: state =>
      isOnPage(state, 'RouteLoadPage') &&
      getDriverCanReopenRoute(state) &&
      getSavedLastCompletedRouteId(state),
    tap: reopenRoutePopupActions.showPopUp(),
  },
  {
    key: 'take-picture',
    icon: 'vl-camera',
    label: 'pod.photo',
    isOffered: isUnderWay,
    tap: takePicture(),
  },
  {
    key: 'addLocation',
    icon: 'vl-addLocation',
    label: 'addLocation.title',
    isOffered: state => isUnderWay(state) && !isOnPage(state, 'AddLocationPage'),
    tap: openAddLocationPage,
  },
  {
    key: 'self-billing',
    icon: 'vl-bill',
    label: 'selfBilling.title',
    // It closes the route: not while another load waits at the warehouse.
    isOffered: state =>
      isUnderWay(state) && canPrint(state) && !hasOpenStops(state) && hasCargoBillingInStopTypes(state),
    tap: openSelfBilling,
  },
  {
    key: 'stock',
    icon: 'vl-stock-white',
    label: 'driver.stock.title',
    isOffered: state => isUnderWay(state) && detailLevelIsLineItem(state) && !isOnPage(state, 'StockPage'),
    tap: pushNavigation('StockPage'),
  },
  {
    key: 'document-report',
    icon: 'vl-documents',
    label: 'documentReport.buttonTitle',
    isOffered: state =>
      canPrint(state) && hasRoute(state) && !isOnPage(state, 'LoginPage', 'DocumentReportPreviewPage'),
    tap: pushNavigation('DocumentReportPreviewPage'),
  },
]

/** All that a driver can do in the menu before the duty begins. */
const buttonsOffDuty: readonly MenuButton[] = [
  {
    key: 'on-duty',
    icon: 'vl-on-duty',
    label: 'hos.startWorkTime',
    isOffered: state => shouldShowHosButtons(state) && !getStartHosOnStartRoute(state),
    tap: countDownToHosEvent(ON_DUTY),
  },
]

export const getMenuButtons = (state: RootState): readonly MenuButton[] =>
  getOffered(isOnDuty(state) ? menuButtons : buttonsOffDuty, state)
