import IconMapPinPlus from '@tabler/icons-react/icons/IconMapPinPlus'
import IconNavigation from '@tabler/icons-react/icons/IconNavigation'
import { useMemo } from 'react'
import { useIntl } from 'react-intl'
import { getLastPosition } from '../../../calls/phone/selectors'
import { getMapConfiguration } from '../../../configuration/selectors'
import { isMetricSystem } from '../../../driver/selectors'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { ListRow } from '../../../kit/ListRow'
import { SearchList } from '../../../kit/SearchList'
import { updateStopSearch } from '../../../route/actions'
import {
  getAllLocationsFromQuery,
  getLocationCoordinates,
  getLocationsNearQuery,
} from '../../../route/selectors'
import type { LocationNear } from '../../../server/operations/locations'
import type { LocationRecord } from '../../../server/records'
import { navigateTo } from '../../../stopService/arrival/directions'
import { bind } from '../../../store/bind'
import { setDefaultAddStopBottomListHeight, setFullAddStopBottomListHeight } from '../../../ui/actions'
import { isBottomSearchFocused } from '../../../ui/selectors'
import { addStopAt } from '../../newStop/addStop'
import { LazyMap } from '../map/LazyMap'
import { MapAndList } from '../map/MapAndList'

type Place = LocationRecord & Partial<LocationNear>

const UNITS = 'Velmora.MobileMap.UnitMetrics'

/** In the driver's units. Downloaded places come without one. */
function getDistance(place: Place, isMetric: boolean) {
  const { distanceInKilometers = 0, distanceInMeters, distanceInMiles } = place
  if (!isMetric) return { value: distanceInMiles, unit: `${UNITS}.miles` } as const
  return distanceInKilometers > 1
    ? ({ value: distanceInKilometers, unit: `${UNITS}.kilometers` } as const)
    : ({ value: distanceInMeters, unit: `${UNITS}.meters` } as const)
}

const PlaceRow = bind(
  { isMetricSystem },
  { navigateTo, addStopAt },
)<{
  readonly place: Place
  readonly number: number
}>(({ place, number, isMetricSystem, navigateTo, addStopAt }) => {
  const { formatMessage, formatNumber } = useIntl()
  const { id, key = '', description = '', organization, addressLine1 } = place
  const { value, unit } = getDistance(place, isMetricSystem)
  const distance =
    value !== undefined &&
    `${formatNumber(value, { minimumFractionDigits: 2, maximumFractionDigits: 2 })} ${formatMessage({ id: unit })}`
  return (
    <ListRow
      left={<strong>{number}</strong>}
      title={`${key} - ${description}${organization?.key ? ` (${organization.key})` : ''}`}
      subtitle={addressLine1}
      details={distance}
      actions={[
        {
          key: 'directions',
          icon: <IconNavigation />,
          label: formatMessage({ id: 'stopList.tabs.directions' }),
          onTap: () => navigateTo(place),
        },
        {
          key: 'addStop',
          icon: <IconMapPinPlus />,
          label: formatMessage({ id: 'route.add.stop' }),
          onTap: () => addStopAt(id),
        },
      ]}
    />
  )
})

const PlacesMap = bind({
  mapConfiguration: getMapConfiguration,
  position: getLastPosition,
  places: getLocationCoordinates,
})(({ mapConfiguration, position: { latitude, longitude }, places }) => {
  const view = useMemo(() => {
    const truck = [latitude, longitude] as const
    const numbered = places.map((place, index) => ({ ...place, sequenceNumber: String(index + 1) }))
    // A phone that has never known where it is says zero.
    return latitude || longitude
      ? {
          center: truck,
          markers: [...numbered, { key: 'truck', position: truck, className: 'truck-marker' }],
        }
      : { center: truck, markers: numbered, bounds: places.map(({ position }) => position) }
  }, [latitude, longitude, places])
  return <LazyMap mapConfiguration={mapConfiguration} zoom={16} {...view} />
})

/** Where the next stop may be: what's near, or what the driver looks for. */
export const AddStopPage = bind(
  {
    places: getAllLocationsFromQuery,
    query: getLocationsNearQuery,
    position: getLastPosition,
    isSearching: isBottomSearchFocused,
  },
  {
    updateStopSearch,
    startSearch: setFullAddStopBottomListHeight,
    endSearch: setDefaultAddStopBottomListHeight,
  },
)(({ places, query, position, isSearching, updateStopSearch, startSearch, endSearch }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars title={formatMessage({ id: 'route.add.stop' })}>
      <MapAndList
        map={<PlacesMap />}
        isSearching={isSearching}
        startSearch={startSearch}
        endSearch={endSearch}
        list={
          <SearchList
            search={{
              value: query,
              placeholder: formatMessage({ id: 'driver.locationsNear' }),
              onChange: text => updateStopSearch(text, position),
            }}
            rows={places}
            getKey={({ id }) => id}
            renderRow={(place, index) => <PlaceRow place={place} number={index + 1} />}
            rowHeight={158}
            emptyText={formatMessage({ id: 'driver.integration.error.location.not.found' })}
          />
        }
      />
    </PageWithToolbars>
  )
})
