import { useIntl } from 'react-intl'
import { useApp } from '../../calls/AppContext'
import { requestApiCall } from '../../calls/connectivity/actions'
import { isGPSOn, isNetworkOn, isServerOn } from '../../calls/connectivity/selectors'
import { getDriverUsername } from '../../driver/selectors'
import { ErrorBoundary } from '../../frame/ErrorBoundary'
import { icons } from '../../frame/icons'
import { Button } from '../../kit/Button'
import { ListRow } from '../../kit/ListRow'
import { SidePanel } from '../../kit/SidePanel'
import { StatusRow } from '../../kit/StatusRow'
import { openChat } from '../../plugins/chat/actions'
import * as chat from '../../plugins/chat/selectors'
import { FETCH_PASSWORD_HINTS, signOut } from '../../session/security/actions'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import {
  clearQueuePopupActions,
  closeSideMenu,
  pushNavigation,
  sendDiagnostic,
  showPage,
} from '../../ui/actions'
import { isSideMenuOpen } from '../../ui/selectors'
import { Logo } from './Logo'
import styles from './SideMenu.module.css'
import { getSideMenuItems, type SideMenuItemId } from './selectors'

interface Look {
  readonly icon: keyof typeof icons
  readonly tap: Sendable
}

const looks: Readonly<Record<SideMenuItemId, Look>> = {
  HOS_SUMMARY_SIDE_MENU_ITEM: { icon: 'vl-hos_summary', tap: showPage('HosSummaryPage') },
  MILEAGE_REPORT_SIDE_MENU_ITEM: { icon: 'vl-mileage_report', tap: showPage('MileageReportPage') },
  CHAT_SIDE_MENU_ITEM: { icon: 'vl-chat', tap: openChat() },
  CLEAR_DATA_SIDE_MENU_ITEM: {
    icon: 'vl-clear_data',
    tap: [
      clearQueuePopupActions.savePopUpData({ title: 'loading.reload.data.with.requests' }),
      clearQueuePopupActions.showPopUp(),
    ],
  },
  SETTINGS_SIDE_MENU_ITEM: { icon: 'vl-setting', tap: pushNavigation('SettingsPage') },
  CHANGE_PASSWORD_SIDE_MENU_ITEM: {
    icon: 'vl-change_password',
    tap: ({ state }) =>
      requestApiCall(
        'fetchPasswordHints',
        { username: getDriverUsername(state) ?? '' },
        FETCH_PASSWORD_HINTS,
      ),
  },
  LOGOUT_SIDE_MENU_ITEM: {
    icon: 'vl-sign_out',
    tap: signOut(),
  },
}

export const SideMenu = bind(
  { isOpen: isSideMenuOpen },
  { closeSideMenu },
)(({ isOpen, closeSideMenu }) => {
  const { formatMessage } = useIntl()
  return (
    <SidePanel label={formatMessage({ id: 'sidemenu.title' })} isOpen={isOpen} onClose={closeSideMenu}>
      <ErrorBoundary>
        <Header />
        <Items />
        <Status />
        <PrivacyPolicyLink />
      </ErrorBoundary>
    </SidePanel>
  )
})

/** Enough taps on the logo send a diagnostic. */
const Header = bind(
  {},
  { sendDiagnostic },
)(({ sendDiagnostic }) => {
  const { build } = useApp()
  return (
    <header className={styles.header}>
      <button
        type="button"
        className={styles.logo}
        tabIndex={-1}
        aria-hidden
        onClick={() => sendDiagnostic()}
      >
        <Logo />
      </button>
      <div>
        <p className={styles.name}>velmora {build.consumer}</p>
        <p className={styles.version}>
          {build.version} | {build.gitBranch}:{build.buildNumber}
        </p>
      </div>
    </header>
  )
})

const leaveFor = (action: Sendable) => [closeSideMenu(), action]

const Items = bind(
  { items: getSideMenuItems },
  { leaveFor },
)(({ items, leaveFor }) => {
  const { formatMessage } = useIntl()
  return (
    <nav>
      {items.map(({ item, label, notificationCount }) => {
        const { icon, tap } = looks[item]
        const Icon = icons[icon]
        return (
          <ListRow
            key={item}
            id={item}
            icon={<Icon />}
            count={notificationCount}
            title={formatMessage({ id: label })}
            onTap={() => leaveFor(tap)}
          />
        )
      })}
    </nav>
  )
})

const Status = bind({ isNetworkOn, isServerOn, isGPSOn, isChatAvailable: chat.isAvailable })(status => {
  const { formatMessage } = useIntl()
  const rows = [
    ['driver.status.network', status.isNetworkOn],
    ['driver.status.velmora', status.isServerOn],
    ['driver.status.gps', status.isGPSOn],
    ['status.chat', status.isChatAvailable],
  ] as const
  return (
    <section className={styles.status}>
      <h2 className={styles.statusTitle}>{formatMessage({ id: 'status.label' })}</h2>
      {rows.map(([label, isOk]) => (
        <StatusRow key={label} label={formatMessage({ id: label })} status={isOk ? 'ok' : 'not_ok'} />
      ))}
    </section>
  )
})

const PrivacyPolicyLink = bind(
  {},
  { leaveFor },
)(({ leaveFor }) => (
  <div className={styles.policy}>
    <Button
      variant="flat"
      label={useIntl().formatMessage({ id: 'privacy.policy' })}
      onTap={() => leaveFor(pushNavigation('PrivacyPolicyPage'))}
    />
  </div>
))
