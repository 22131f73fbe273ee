import { useDebouncedCallback } from '@mantine/hooks'
import IconCalendar from '@tabler/icons-react/icons/IconCalendar'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconListDetails from '@tabler/icons-react/icons/IconListDetails'
import IconRoute from '@tabler/icons-react/icons/IconRoute'
import { useState } from 'react'
import { useIntl } from 'react-intl'
import { createSelector } from 'reselect'
import { useApp } from '../../../calls/AppContext'
import { requestApiCall } from '../../../calls/connectivity/actions'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { DATE_DAY_AND_MONTH_CONFIG_UTC, TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { Button } from '../../../kit/Button'
import { Dialog } from '../../../kit/Dialog'
import { IconButton } from '../../../kit/IconButton'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { PullToRefresh } from '../../../kit/PullToRefresh'
import { SearchList } from '../../../kit/SearchList'
import { TextField } from '../../../kit/TextField'
import type { RouteView } from '../../../routeView/actions'
import {
  changeFilter,
  changeRouteSelection,
  changeRouteViewDateFilter,
  FETCH_ROUTE_VIEW_STOPS,
  fetchRouteViewsByCriteria,
  submitRouteSelection,
} from '../../../routeView/actions'
import {
  getDateFilter,
  getFilter,
  getFilteredRouteViews,
  getSelectedRouteView,
  isFetchingRouteViews,
  makeIsRouteSelectedSelector,
} from '../../../routeView/selectors'
import type { Id } from '../../../server/records'
import { bind } from '../../../store/bind'
import { closeRouteSelectionDateDialog, openRouteSelectionDateDialog } from '../../../ui/actions'
import { isRouteSelectionDateDialogOpen } from '../../../ui/selectors'
import { sortByKey } from '../../../util/collections'
import { toDayText } from '../../../util/dates'
import styles from './RouteSelectionPage.module.css'

/** A typed year passes through a few others. */
const DATE_FILTER_DELAY_MS = 600

const getSortedRouteViews = createSelector([getFilteredRouteViews], routeViews =>
  sortByKey(routeViews, ({ route }) => route.key ?? ''),
)

const RouteRow = bind(
  { isSelected: makeIsRouteSelectedSelector() },
  {
    changeRouteSelection,
    showStops: (routeId: Id) => requestApiCall('fetchRouteViewStops', { routeId }, FETCH_ROUTE_VIEW_STOPS),
  },
)<{ routeView: RouteView }>(({ routeView, isSelected, changeRouteSelection, showStops }) => {
  const { formatMessage, formatTime, formatDate } = useIntl()
  const { route, primaryEquipment } = routeView
  const stopCount = `${route.totalStops ?? 0} ${formatMessage({ id: 'stopList.title' })}`
  return (
    <ListRow
      left={
        <span className={styles.date}>
          <IconRoute />
          {route.date && formatDate(route.date, DATE_DAY_AND_MONTH_CONFIG_UTC)}
        </span>
      }
      title={route.key}
      subtitle={[route.organization?.key, primaryEquipment?.key].filter(Boolean).join(' · ')}
      details={
        route.plannedStart
          ? `${formatTime(route.plannedStart, TIME_HOUR_AN_MINUTE_CONFIG)} - ${stopCount}`
          : stopCount
      }
      isSelected={isSelected}
      onTap={() => changeRouteSelection(routeView, !isSelected)}
      actions={
        route.totalStops
          ? [
              {
                key: 'stops',
                icon: <IconListDetails />,
                label: formatMessage({ id: 'stop.list' }),
                onTap: () => showStops(route.id),
              },
            ]
          : undefined
      }
    />
  )
})
const renderRoute = (routeView: RouteView) => <RouteRow routeView={routeView} />

interface DateDialogProps {
  readonly date: string
  readonly onChange: (date: string) => void
  readonly onClose: () => void
}

function DateDialog({ date, onChange, onClose }: DateDialogProps) {
  const { formatMessage } = useIntl()
  const { clock } = useApp()
  return (
    <Dialog
      title={formatMessage({ id: 'loader.route.date' })}
      text={formatMessage({ id: 'load.route.select.date' })}
      positive={{ label: formatMessage({ id: 'general.button.ok' }), onTap: onClose }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: onClose }}
      onCancel={onClose}
    >
      <div className={styles.dateFilter}>
        <TextField
          id="RouteSelectionPage-routeDate"
          type="date"
          aria-label={formatMessage({ id: 'loader.route.date' })}
          min="2000-01-01"
          value={date}
          onChange={onChange}
        />
        <Button
          label={formatMessage({ id: 'loader.today' })}
          onTap={() => {
            onChange(toDayText(new Date(clock.now())))
            onClose()
          }}
        />
      </div>
    </Dialog>
  )
}

/** Several routes could be loaded. */
export const RouteSelectionPage = bind(
  {
    routeViews: getSortedRouteViews,
    selected: getSelectedRouteView,
    filter: getFilter,
    dateFilter: getDateFilter,
    isFetchingRouteViews,
    isDateDialogOpen: isRouteSelectionDateDialogOpen,
  },
  {
    refresh: () => fetchRouteViewsByCriteria(),
    changeFilter,
    changeRouteViewDateFilter,
    openRouteSelectionDateDialog,
    closeRouteSelectionDateDialog,
    submitRouteSelection,
  },
)(({ routeViews, selected, filter, dateFilter, isFetchingRouteViews, isDateDialogOpen, ...props }) => {
  const { formatMessage } = useIntl()
  const [typedDate, setTypedDate] = useState(dateFilter ?? '')
  const applyDate = useDebouncedCallback(
    (date: string) => props.changeRouteViewDateFilter(date || undefined),
    DATE_FILTER_DELAY_MS,
  )
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'loader.route.selection' })}
      bottomBarItemsRight={
        <ActionButton
          id="selectRoute"
          label={formatMessage({ id: 'loader.select' })}
          icon={<IconCheck />}
          isDisabled={!selected}
          explain="survey.selectAnOption"
          action={props.submitRouteSelection}
        />
      }
    >
      <PullToRefresh isRefreshing={isFetchingRouteViews} onRefresh={props.refresh}>
        <SearchList
          search={{
            value: filter,
            placeholder: formatMessage({ id: 'DetailListForm.Search' }),
            onChange: props.changeFilter,
          }}
          tools={
            <IconButton
              icon={<IconCalendar />}
              label={formatMessage({ id: 'loader.route.date' })}
              isOn={dateFilter !== undefined}
              onTap={props.openRouteSelectionDateDialog}
            />
          }
          header={<ListHeader title={formatMessage({ id: 'loader.route.list' })} />}
          rows={routeViews}
          getKey={({ route }) => route.id}
          renderRow={renderRoute}
          rowHeight={148}
          loadingText={isFetchingRouteViews ? formatMessage({ id: 'driver.loading.data' }) : undefined}
          emptyText={formatMessage({ id: 'loader.routes.not.found' })}
        />
      </PullToRefresh>
      {isDateDialogOpen && (
        <DateDialog
          date={typedDate}
          onChange={date => {
            setTypedDate(date)
            applyDate(date)
          }}
          onClose={props.closeRouteSelectionDateDialog}
        />
      )}
    </PageWithToolbars>
  )
})
