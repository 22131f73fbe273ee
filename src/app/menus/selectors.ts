import { createSelector } from 'reselect'
import { getCoordinatesQueueSize, hasItemInQueue } from '../../calls/queue/selectors'
import { getDisplayTrackingInfo, getStartHosOnStartRoute, hasHOSType } from '../../configuration/selectors'
import * as chat from '../../plugins/chat/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { getOffered } from '../../store/offered'
import type { RootState } from '../../store/state'
import { NO_HOS_PAGES } from '../../ui/pages'
import { isOnPage } from '../../ui/selectors'

/** Where a route is chosen there are no hours to record; where they begin with the route, not before it either. */
const isBeforeHours = (state: RootState) =>
  isOnPage(state, 'EquipmentSelectionPage', 'RouteSelectionPage') ||
  (isOnPage(state, 'RouteLoadPage') && getStartHosOnStartRoute(state))

export const shouldShowHosButtons = (state: RootState) =>
  isLoggedIn(state) && hasHOSType(state) && !isOnPage(state, ...NO_HOS_PAGES) && !isBeforeHours(state)

export const shouldShowOffDutyButton = (state: RootState) =>
  !isOnPage(
    state,
    'RedeliveryReasonSelectionPage',
    'UndeliverableReasonSelectionPage',
    'SelfBillingPage',
    'SelfBillingSummaryPage',
    'SelfBillingPrinterPage',
    'CanceledReasonSelectionPage',
  )

/** The side menu's items in their order, and when each is offered. */
const sideMenu = [
  { item: 'HOS_SUMMARY_SIDE_MENU_ITEM', label: 'hosSummary', isOffered: getDisplayTrackingInfo },
  { item: 'MILEAGE_REPORT_SIDE_MENU_ITEM', label: 'mileageReport', isOffered: getDisplayTrackingInfo },
  {
    item: 'CHAT_SIDE_MENU_ITEM',
    label: 'status.chat',
    isOffered: (state: RootState) => isLoggedIn(state) && chat.isAvailable(state),
  },
  {
    item: 'CLEAR_DATA_SIDE_MENU_ITEM',
    label: 'reload.clearData',
    isOffered: (state: RootState) =>
      isLoggedIn(state) && (hasItemInQueue(state) || getCoordinatesQueueSize(state) > 0),
  },
  {
    item: 'SETTINGS_SIDE_MENU_ITEM',
    label: 'loader.settings',
    isOffered: (state: RootState) => isLoggedIn(state) && !isOnPage(state, 'SettingsPage'),
  },
  {
    item: 'CHANGE_PASSWORD_SIDE_MENU_ITEM',
    label: 'permission.user.changepassword',
    isOffered: (state: RootState) => isLoggedIn(state) && !isOnPage(state, 'ChangePasswordPage'),
  },
  {
    item: 'LOGOUT_SIDE_MENU_ITEM',
    label: 'loader.sign.out',
    isOffered: (state: RootState) => isLoggedIn(state) || !isOnPage(state, 'LoginPage', 'OnBoardingPage'),
  },
] as const

export type SideMenuItemId = (typeof sideMenu)[number]['item']

interface SideMenuItem {
  readonly item: SideMenuItemId
  /** Key of its text. */
  readonly label: (typeof sideMenu)[number]['label']
  /** Unread messages, of the chat. */
  readonly notificationCount?: number
}

export const getSideMenuItems = createSelector(
  [(state: RootState) => getOffered(sideMenu, state), chat.getNotificationCount],
  (items, unread): readonly SideMenuItem[] =>
    items.map(({ item, label }) =>
      item === 'CHAT_SIDE_MENU_ITEM' ? { item, label, notificationCount: unread } : { item, label },
    ),
)
