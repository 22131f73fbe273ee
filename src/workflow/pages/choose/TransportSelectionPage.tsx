import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconTruckLoading from '@tabler/icons-react/icons/IconTruckLoading'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import { SizeView } from '../../../kit/SizeView'
import { changeTransportSelection, filterTransports } from '../../../route/actions'
import {
  getActiveRouteId,
  getFilteredTransports,
  getTransportsFilter,
  getVisitedTransportIds,
  hasPendingStops,
  hasSelectedTransports,
  type LoadedTransport,
  makeGetTotalSizesFromTransport,
  makeHasPendingStopsOnTransport,
  makeIsTransportSelectedSelector,
} from '../../../route/selectors'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import { pushNavigation } from '../../../ui/actions'

/** With the first one on another phone come those that were visited already. */
export const selectTransport =
  (transport: Pick<LoadedTransport, 'id'>, isSelected: boolean): Sendable =>
  ({ state }) => {
    const ids = new Set([transport.id, ...(isSelected ? getVisitedTransportIds(state) : [])])
    return [...ids].map(id => changeTransportSelection(getActiveRouteId(state) ?? 0, id, isSelected))
  }

const TransportRow = bind(
  {
    isSelected: makeIsTransportSelectedSelector(),
    canChange: makeHasPendingStopsOnTransport(),
    sizes: makeGetTotalSizesFromTransport(),
  },
  { select: selectTransport },
)<{ transport: LoadedTransport }>(({ transport, isSelected, canChange, sizes, select }) => (
  <ListRow
    icon={<IconTruckLoading />}
    title={transport.key}
    subtitle={<SizeView sizes={getShownSizes(useIntl(), sizes, true)} />}
    isSelected={isSelected}
    isDimmed={!canChange}
    onTap={canChange ? () => select(transport, !isSelected) : undefined}
  />
))
const renderTransport = (transport: LoadedTransport) => <TransportRow transport={transport} />

/** Which loads this trip takes. */
export const TransportSelectionPage = bind(
  { transports: getFilteredTransports, filter: getTransportsFilter, hasSelectedTransports, hasPendingStops },
  { filterTransports, showRoute: () => pushNavigation('RouteAtAGlancePage') },
)(({ transports, filter, hasSelectedTransports, hasPendingStops, filterTransports, showRoute }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.transport.selection' })}
      bottomBarItemsRight={
        <ActionButton
          id="load"
          label={formatMessage({ id: 'driver.button.load' })}
          icon={<IconCheck />}
          isDisabled={!hasSelectedTransports}
          isNext={hasPendingStops}
          explain="survey.selectAnOption"
          action={showRoute}
        />
      }
    >
      <SearchList
        search={{
          value: filter,
          placeholder: formatMessage({ id: 'DetailListForm.Search' }),
          onChange: filterTransports,
        }}
        header={<ListHeader title={formatMessage({ id: 'driver.transport.list' })} />}
        rows={transports}
        getKey={({ id }) => id}
        renderRow={renderTransport}
        rowHeight={73}
        emptyText={formatMessage({ id: filter ? 'list.noResults' : 'loader.nothing.found' })}
      />
    </PageWithToolbars>
  )
})
