import { useMemo } from 'react'
import { useIntl } from 'react-intl'
import { getDisplayTrackingInfo, getMapConfiguration } from '../../../configuration/selectors'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { Carousel } from '../../../kit/Carousel'
import { SizeView } from '../../../kit/SizeView'
import { StopCard } from '../../../kit/StopCard'
import { swipeStop } from '../../../route/actions'
import {
  getActiveRoute,
  getActiveStops,
  getActiveStopsCoordinates,
  getCurrentMapCenter,
  getCurrentStopIndexOnMap,
  getCurrentStopKeyOnMap,
  getRoutePath,
  getStopAddress,
  isPlaced,
} from '../../../route/selectors'
import { getShownNumber } from '../../../route/selectors/places/markers'
import { decodePolyline } from '../../../route/selectors/places/polyline'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { getStopMark } from '../../../stopService/pages/stopMarks'
import { bind } from '../../../store/bind'
import { LazyMap } from '../map/LazyMap'
import type { StopMarker } from '../map/StopMap'

type Stop = ReturnType<typeof getActiveStops>[number]

function MapCard({ stop, isTracking }: { readonly stop: Stop; readonly isTracking: boolean }) {
  const intl = useIntl()
  const { projectedArrival, plannedArrival, projectedDeparture, plannedDeparture } = stop
  const times = [projectedArrival ?? plannedArrival, projectedDeparture ?? plannedDeparture]
  return (
    <StopCard
      number={getShownNumber(stop)}
      mark={getStopMark(stop)}
      name={stop.location?.description ?? stop.stopType.description ?? ''}
      address={getStopAddress(stop)}
      details={
        isTracking &&
        times.flatMap(time => (time ? intl.formatTime(time, TIME_HOUR_AN_MINUTE_CONFIG) : [])).join(' – ')
      }
      sizes={<SizeView sizes={getShownSizes(intl, stop, !stop.actualArrival)} />}
    />
  )
}

const StopCarousel = bind(
  { stops: getActiveStops, index: getCurrentStopIndexOnMap, isTracking: getDisplayTrackingInfo },
  { swipeStop },
)(({ stops, index, isTracking, swipeStop }) => {
  if (stops.length === 0) return null
  return (
    <Carousel
      count={stops.length}
      index={Math.min(index, stops.length - 1)}
      onSwiped={place => {
        const stop = stops[place]
        if (stop) swipeStop(stop.key, place)
      }}
      renderSlide={place => {
        const stop = stops[place]
        return stop && <MapCard stop={stop} isTracking={isTracking} />
      }}
    />
  )
})

/** Zoom levels. */
const TOWN = 10
const STREETS = 15

const depotMarker = (key: string, latitude = 0, longitude = 0): StopMarker => ({
  key,
  position: [latitude, longitude],
  className: 'depot-marker',
})

/** The way and its stops, one of which the driver can look at. */
export const RouteMapTab = bind({
  route: getActiveRoute,
  view: getCurrentMapCenter,
  stops: getActiveStopsCoordinates,
  path: getRoutePath,
  chosenStop: getCurrentStopKeyOnMap,
  mapConfiguration: getMapConfiguration,
})(({ route, view, stops, path, chosenStop, mapConfiguration }) => {
  const way = useMemo(() => (path ? decodePolyline(path) : undefined), [path])
  const markers = useMemo(
    () => [
      ...(way
        ? [
            depotMarker('origin', route.origLatitude, route.origLongitude),
            depotMarker('destination', route.destLatitude, route.destLongitude),
          ]
        : []),
      ...stops.map(stop => ({
        ...stop,
        isChosen: chosenStop !== undefined && stop.key.startsWith(`${chosenStop}_`),
      })),
    ],
    [way, route, stops, chosenStop],
  )
  // The way may not have come yet.
  const everything = useMemo(
    () => view.bounds ?? stops.filter(isPlaced).map(({ position }) => position),
    [view, stops],
  )
  return (
    <>
      <LazyMap
        mapConfiguration={mapConfiguration}
        center={view.center}
        bounds={chosenStop ? undefined : everything}
        zoom={chosenStop ? STREETS : TOWN}
        markers={markers}
        path={way}
      />
      <StopCarousel />
    </>
  )
})
