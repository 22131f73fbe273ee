import IconListDetails from '@tabler/icons-react/icons/IconListDetails'
import IconSteeringWheel from '@tabler/icons-react/icons/IconSteeringWheel'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import { type ComponentType, useEffect, useRef } from 'react'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { isPending } from '../../../calls/connectivity/selectors'
import {
  getDriverCanViewAndReceivePayment,
  getSimplifiedVlDriverWorkflow,
} from '../../../configuration/selectors'
import { getName, isOnDuty } from '../../../driver/selectors'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import type { TextKey } from '../../../i18n/messages'
import { Cards } from '../../../kit/Card'
import { Tabs } from '../../../kit/Tabs'
import {
  getActiveTransports,
  hasAdditionalMaterials,
  hasConsignedSku,
  hasManifests,
  hasPendingBalances,
  hasPendingPayments,
  hasStartedRoute,
  shouldEnableArriveStopButton,
  shouldEnableLeaveDCButton,
  shouldLeaveDC,
} from '../../../route/selectors'
import { always, createMainButton } from '../../../stopService/pages/createMainButton'
import { ScanButton } from '../../../stopService/pages/items/ScanButton'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import {
  countdownPopupActions,
  forgetTapTime,
  pushNavigation,
  setRouteAtAGlanceTab,
  setStopListTab,
  showStartDutyPopup,
} from '../../../ui/actions'
import {
  countdownPopupSelectors,
  getRouteAtAGlanceTab,
  helperAssignmentPopUpSelectors,
  helperLoginPopUpSelectors,
  hosCountdownPopupSelectors,
  startHOSPopUpSelectors,
} from '../../../ui/selectors'
import { startRouteOrLeaveOrigin } from '../../countdown'
import { RoutePerformanceCard } from '../RoutePerformanceCard'
import { AdditionalMaterial } from './AdditionalMaterial'
import { DriverBalanceTab } from './DriverBalanceTab'
import { LoadAuditTab } from './LoadAuditTab'
import { LoanManagement } from './LoanManagement'
import { PendingPayments } from './PendingPayments'
import { RouteMapTab } from './RouteMapTab'

interface RouteTab {
  readonly label: TextKey
  readonly isOffered: (state: RootState) => boolean
  readonly Content: ComponentType
}

const routeTabs: readonly RouteTab[] = [
  { label: 'driver.tabs.route.map', isOffered: always, Content: RouteMapTab },
  { label: 'driver.balance', isOffered: hasPendingBalances, Content: DriverBalanceTab },
  { label: 'additionalMaterial', isOffered: hasAdditionalMaterials, Content: AdditionalMaterial },
  { label: 'driver.loanManagement', isOffered: hasConsignedSku, Content: LoanManagement },
  {
    label: 'pendingInvoices',
    isOffered: state => getDriverCanViewAndReceivePayment(state) && hasPendingPayments(state),
    Content: PendingPayments,
  },
  { label: 'driver.loadAudit', isOffered: hasManifests, Content: LoadAuditTab },
]
const getTabs = createSelector(
  routeTabs.map(({ isOffered }) => isOffered),
  (...isOffered) => routeTabs.filter((_, place) => isOffered[place]),
)

/** The gate wants to see codes of what was loaded. */
const leaveOrigin: Sendable = ({ state }) =>
  getActiveTransports(state).length > 0
    ? [setRouteAtAGlanceTab(0), pushNavigation('LeavingDCPage')]
    : countdownPopupActions.showPopUp()

const RouteMainButton = createMainButton('route', [
  {
    isOffered: state => !hasStartedRoute(state),
    label: 'driver.start.route',
    icon: <IconTruck />,
    // A second countdown would end after the start, and leave the warehouse unasked.
    isEnabled: state => shouldEnableArriveStopButton(state) && !isPending(state, 'startRoute'),
    action: countdownPopupActions.showPopUp(),
  },
  {
    isOffered: shouldLeaveDC,
    label: 'driver.leavedc',
    icon: <IconSteeringWheel />,
    isEnabled: state => shouldEnableLeaveDCButton(state) && !isPending(state, 'departOrigin'),
    action: leaveOrigin,
    // The load must be looked at first.
    explain: ({ state }) => setRouteAtAGlanceTab(getTabs(state).length - 1),
  },
  {
    isOffered: always,
    label: 'stop.list',
    icon: <IconListDetails />,
    action: [setRouteAtAGlanceTab(0), setStopListTab(0), pushNavigation('StopListPage')],
  },
])

/** What may be open after a restart: the count goes on where it was, and nothing starts during lunch. */
const openDialogs = [
  countdownPopupSelectors,
  helperAssignmentPopUpSelectors,
  helperLoginPopUpSelectors,
  hosCountdownPopupSelectors,
  startHOSPopUpSelectors,
]

/** A route that hasn't started starts by itself, unless the driver isn't on duty or says no. */
const greet: Sendable = ({ state }) => {
  if (hasStartedRoute(state) || openDialogs.some(({ isVisible }) => isVisible(state))) return []
  if (!isOnDuty(state)) return showStartDutyPopup()
  return getSimplifiedVlDriverWorkflow(state)
    ? startRouteOrLeaveOrigin()
    : [countdownPopupActions.showPopUp(), forgetTapTime()]
}

/** What the day brings. */
export const RouteAtAGlancePage = bind(
  {
    driverName: getName,
    tabs: getTabs,
    activeTab: getRouteAtAGlanceTab,
    mustCheckLoad: (state: RootState) => shouldLeaveDC(state) && hasManifests(state),
  },
  { greet: () => greet, setRouteAtAGlanceTab },
)(({ driverName = '', tabs, activeTab, mustCheckLoad, greet, setRouteAtAGlanceTab }) => {
  const { formatMessage } = useIntl()
  const hasGreeted = useRef(false)
  useEffect(() => {
    // Only once: who comes back to the page has had the choice.
    if (!hasGreeted.current) greet()
    hasGreeted.current = true
  }, [greet])
  const lastTab = tabs.length - 1
  useEffect(() => {
    // Without a look at it the driver can't leave.
    if (mustCheckLoad) setRouteAtAGlanceTab(lastTab)
  }, [mustCheckLoad, lastTab, setRouteAtAGlanceTab])
  const shownTab = tabs[Math.min(activeTab, lastTab)]
  return (
    <PageWithToolbars
      title={`${formatMessage({ id: 'driver.welcome' })} ${driverName.split(' ')[0]}`}
      bottomBarItemsCenter={shownTab?.Content === LoadAuditTab && <ScanButton />}
      bottomBarItemsRight={<RouteMainButton />}
    >
      <Cards>
        <RoutePerformanceCard titleResource="driver.routeAtGlance" />
      </Cards>
      {tabs.length > 1 ? (
        <Tabs
          active={activeTab}
          onChange={setRouteAtAGlanceTab}
          tabs={tabs.map(({ label, Content }) => ({
            key: label,
            label: formatMessage({ id: label }),
            content: <Content />,
          }))}
        />
      ) : (
        <RouteMapTab />
      )}
    </PageWithToolbars>
  )
})
