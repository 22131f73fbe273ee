import IconArrowsSort from '@tabler/icons-react/icons/IconArrowsSort'
import IconX from '@tabler/icons-react/icons/IconX'
import { lazy, Suspense } from 'react'
import { useIntl } from 'react-intl'
import { BarButton } from '../../../frame/BarButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Placeholder } from '../../../kit/Placeholder'
import { PullToRefresh } from '../../../kit/PullToRefresh'
import { Tabs } from '../../../kit/Tabs'
import { syncRoute } from '../../../route/actions'
import {
  getActiveRouteTotalStops,
  getDoneStopsSize,
  getPendingStopsToPendingStopsTab,
  hasAvailableItems,
  isFetchingRouteDetails,
  isShowingRouteViewStops,
  shouldShowProductUnload,
  shouldShowReorderPendingStopsByList,
  shouldShowReorderStopsByProButton,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation, setStopListTab } from '../../../ui/actions'
import { getStopListTab, isReorderingPendingStopsByList } from '../../../ui/selectors'
import { AvailableItemsTab } from './AvailableItemsTab'
import { StopListActionButton } from './StopListActionButton'
import { DoneStopsList, PendingStopsList } from './StopLists'
import { endReordering, startReordering } from './stopOrder'
import { UnloadButton } from './UnloadButton'

/** Dragging comes with much code that most days don't need. */
const ReorderList = lazy(async () => ({ default: (await import('./ReorderList')).ReorderList }))

const ReorderButton = bind(
  {
    isReordering: isReorderingPendingStopsByList,
    canReorder: shouldShowReorderPendingStopsByList,
    canChooseNext: shouldShowReorderStopsByProButton,
  },
  {
    startReordering: () => startReordering,
    endReordering: () => endReordering,
    chooseNext: () => pushNavigation('ReorderStopsPage'),
  },
)(({ isReordering, canReorder, canChooseNext, startReordering, endReordering, chooseNext }) => {
  const { formatMessage } = useIntl()
  if (isReordering) {
    return (
      <BarButton
        id="StopListPage-cancelReorderPendingStopsByList"
        icon={<IconX />}
        label={formatMessage({ id: 'general.button.cancel' })}
        onTap={endReordering}
      />
    )
  }
  return canReorder || canChooseNext ? (
    <BarButton
      id="StopListPage-reorderStopsByList"
      icon={<IconArrowsSort />}
      label={formatMessage({ id: 'driver.reorder.stops' })}
      onTap={canReorder ? startReordering : chooseNext}
    />
  ) : null
})

/** Where the driver works from, between one customer and the next. */
export const StopListPage = bind(
  {
    activeTab: getStopListTab,
    pendingCount: (state: RootState) => getPendingStopsToPendingStopsTab(state).length,
    doneCount: getDoneStopsSize,
    hasAvailableItems,
    totalStops: getActiveRouteTotalStops,
    // Of a route that isn't loaded only the plan is known.
    isPreview: isShowingRouteViewStops,
    isReordering: isReorderingPendingStopsByList,
    hasSelection: shouldShowProductUnload,
    isFetchingRouteDetails,
  },
  { setStopListTab, refresh: () => syncRoute() },
)(props => {
  const { activeTab, pendingCount, doneCount, isPreview, isReordering } = props
  const { formatMessage } = useIntl()
  const tabs = [
    pendingCount > 0 && {
      key: 'pending',
      label: `${formatMessage({ id: 'message.status.pending' })} (${pendingCount})`,
      content: isReordering ? <ReorderList /> : <PendingStopsList />,
    },
    !isPreview &&
      doneCount > 0 && {
        key: 'done',
        label: `${formatMessage({ id: 'route.tab.done' })} (${doneCount})`,
        content: <DoneStopsList />,
      },
    !isPreview &&
      props.hasAvailableItems && {
        key: 'available',
        label: formatMessage({ id: 'route.tab.available' }),
        content: <AvailableItemsTab />,
      },
  ].filter(tab => tab !== false)
  const content =
    // A stop that was added without a network isn't counted yet.
    props.totalStops > 0 || tabs.length > 0 ? (
      <Suspense fallback={<Placeholder isLoading text={formatMessage({ id: 'driver.loading.data' })} />}>
        <Tabs tabs={tabs} active={activeTab} onChange={props.setStopListTab} />
      </Suspense>
    ) : (
      <Placeholder text={formatMessage({ id: 'driver.trailview.emptystops' })} />
    )
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'stop.list' })}
      // Who chooses stops to serve together doesn't put them in order: there's no room for all at once.
      bottomBarItemsCenter={
        props.hasSelection && !isReordering ? <UnloadButton /> : activeTab === 0 && <ReorderButton />
      }
      bottomBarItemsRight={<StopListActionButton />}
    >
      {isPreview || isReordering ? (
        content
      ) : (
        <PullToRefresh isRefreshing={props.isFetchingRouteDetails} onRefresh={props.refresh}>
          {content}
        </PullToRefresh>
      )}
    </PageWithToolbars>
  )
})
