import IconMapPinPlus from '@tabler/icons-react/icons/IconMapPinPlus'
import { useMemo } from 'react'
import { useIntl } from 'react-intl'
import { getLastPosition } from '../../../calls/phone/selectors'
import { getMapConfiguration } from '../../../configuration/selectors'
import { isOnDuty } from '../../../driver/selectors'
import { createSearchList } from '../../../frame/createSearchList'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ListRow } from '../../../kit/ListRow'
import { reorderStopsPageActions } from '../../../route/actions'
import {
  type GroupedStop,
  getPendingStopsCoordinates,
  getStopAddress,
  getStopTitle,
  isPlaced,
  reorderStopsPageSelectors,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import {
  setDefaultReorderStopsBottomListHeight,
  setFullReorderStopsBottomListHeight,
} from '../../../ui/actions'
import { isReorderStopsBottomSearchFocused } from '../../../ui/selectors'
import { goToStop } from '../../nextStop/suggestNextStop'
import { LazyMap } from '../map/LazyMap'
import { MapAndList } from '../map/MapAndList'

const NextStopCandidateRow = bind(
  { isOnDuty },
  { goToStop },
)<{
  readonly stop: GroupedStop
  readonly number: number
}>(({ stop, number, isOnDuty, goToStop }) => {
  const { formatMessage } = useIntl()
  return (
    <ListRow
      left={<strong>{number}</strong>}
      title={getStopTitle(stop)}
      subtitle={getStopAddress(stop)}
      actions={
        isOnDuty
          ? [
              {
                key: 'go',
                icon: <IconMapPinPlus />,
                label: formatMessage({ id: 'driver.go' }),
                onTap: () => goToStop(stop.key),
              },
            ]
          : undefined
      }
    />
  )
})

const NextStopCandidates = createSearchList<GroupedStop>({
  selectors: reorderStopsPageSelectors,
  actions: reorderStopsPageActions,
  getKey: ({ id }) => id,
  renderRow: (stop, index) => <NextStopCandidateRow stop={stop} number={index + 1} />,
  rowHeight: 138,
  emptyText: 'driver.integration.error.location.not.found',
})

const StopsMap = bind({
  mapConfiguration: getMapConfiguration,
  position: getLastPosition,
  stops: getPendingStopsCoordinates,
})(({ mapConfiguration, position: { latitude, longitude }, stops }) => {
  const view = useMemo(
    () => ({
      center: stops.find(isPlaced)?.position ?? ([latitude, longitude] as const),
      markers: stops.map((stop, index) => ({ ...stop, sequenceNumber: String(index + 1) })),
    }),
    [latitude, longitude, stops],
  )
  return <LazyMap mapConfiguration={mapConfiguration} zoom={16} {...view} />
})

/** The driver knows better where to go next. */
export const ReorderStopsPage = bind(
  { isSearching: isReorderStopsBottomSearchFocused },
  {
    startSearch: setFullReorderStopsBottomListHeight,
    endSearch: setDefaultReorderStopsBottomListHeight,
  },
)(({ isSearching, startSearch, endSearch }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars title={formatMessage({ id: 'driver.select.next.stop' })}>
      <MapAndList
        map={<StopsMap />}
        isSearching={isSearching}
        startSearch={startSearch}
        endSearch={endSearch}
        list={<NextStopCandidates />}
      />
    </PageWithToolbars>
  )
})
