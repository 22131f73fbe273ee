import { failApiCall } from '../../calls/connectivity/actions'
import { ARRIVE_DESTINATION } from '../../route/actions'
import { hasStartedRoute } from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import {
  allowBackButton,
  closeBottomMenu,
  closeSideMenu,
  leavePhotoAlbumPopupActions,
  popNavigation,
} from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import {
  getPreviousNavigation,
  isBackButtonEnabled,
  isBottomMenuOpen,
  isOnPage,
  isReorderingPendingStopsByList,
  isSideMenuOpen,
} from '../../ui/selectors'

type Condition = (state: RootState) => boolean

const isOn =
  (...pages: readonly PageName[]): Condition =>
  state =>
    isOnPage(state, ...pages)

const canPop: Condition = state => isBackButtonEnabled(state) && getPreviousNavigation(state) !== undefined
const isEndingRoute: Condition = ({ route }) => route.isArrivingDestinationOrCompletingRoute

/** What the button does where no dialog takes it: the first row that applies. */
const backSteps: readonly (readonly [Condition, Sendable])[] = [
  [isOn('SurveyPage', 'RouteAtAGlancePage'), []],
  // Ends the waiting for an arrival at the end of the route.
  [isEndingRoute, failApiCall<object>(ARRIVE_DESTINATION.FAILED, {}, {})],
  [isSideMenuOpen, closeSideMenu()],
  [isOn('PhotoAlbumPage'), leavePhotoAlbumPopupActions.showPopUp()],
  [canPop, popNavigation()],
]

export function goBack({ state }: Now): Sendable {
  const [, step = []] = backSteps.find(([applies]) => applies(state)) ?? []
  return step
}

/** When there is no way back from the page on screen. */
const disablesBackButton: readonly Condition[] = [
  state => getPreviousNavigation(state) === undefined,
  isOn(
    'BulkArrivalPage',
    'RouteAtAGlancePage',
    'RouteLoadPage',
    'RouteDelayReasonSelectionPage',
    'StopDelayReasonSelectionPage',
    'HosTypeSelectionPage',
  ),
  state => isOnPage(state, 'TransportSelectionPage') && hasStartedRoute(state),
  state => isOnPage(state, 'SettingsPage') && !isLoggedIn(state),
  state => isOnPage(state, 'StopListPage') && isReorderingPendingStopsByList(state),
]

export function onStackChanged({ state }: Now): Sendable {
  const isEnabled = !disablesBackButton.some(applies => applies(state))
  return [
    isEnabled === isBackButtonEnabled(state) ? [] : allowBackButton(isEnabled),
    isBottomMenuOpen(state) ? closeBottomMenu() : [],
  ]
}
