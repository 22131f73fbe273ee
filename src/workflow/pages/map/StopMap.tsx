import 'leaflet/dist/leaflet.css'
import { divIcon, type FitBoundsOptions, type LatLngTuple } from 'leaflet'
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { MapContainer, Marker, Polyline, TileLayer, useMap } from 'react-leaflet'
import type { MapMarker } from '../../../route/selectors/places/markers'
import type { Position } from '../../../route/selectors/places/polyline'
import type { MapConfiguration } from '../../../server/configurationRecords'
import styles from './StopMap.module.css'

export interface StopMarker extends MapMarker {
  /** Lies above the others. */
  readonly isChosen?: boolean
}

export interface StopMapProps {
  readonly mapConfiguration: MapConfiguration
  readonly center: Position
  readonly zoom: number
  /** Points that must be in view, in place of the centre and zoom. */
  readonly bounds?: readonly Position[]
  readonly markers: readonly StopMarker[]
  readonly path?: readonly Position[]
}

const toLatLng = ([latitude, longitude]: Position): LatLngTuple => [latitude, longitude]

/** Height and width of a pin, whose tip stands on its place. */
const PIN = [34, 44] as const
/** Around the points in view: their pins stand above them. */
const ROOM = { paddingTopLeft: [...PIN], paddingBottomRight: [PIN[0], 8] } satisfies FitBoundsOptions

function Pin({ position, className, sequenceNumber = '', isChosen = false }: StopMarker) {
  const icon = useMemo(() => {
    const text = document.createElement('b')
    text.textContent = sequenceNumber
    return divIcon({
      className: isChosen ? `${className} chosen` : className,
      html: text,
      iconSize: [...PIN],
      iconAnchor: [PIN[0] / 2, PIN[1]],
    })
  }, [className, sequenceNumber, isChosen])
  return (
    <Marker
      position={toLatLng(position)}
      icon={icon}
      zIndexOffset={isChosen ? 1000 : 0}
      interactive={false}
      keyboard={false}
    />
  )
}

function View({ center, zoom, bounds }: Pick<StopMapProps, 'center' | 'zoom' | 'bounds'>) {
  const map = useMap()
  useEffect(() => {
    if (bounds?.length) map.fitBounds(bounds.map(toLatLng), { ...ROOM, animate: false })
    else map.setView(toLatLng(center), zoom)
  }, [map, center, zoom, bounds])
  return null
}

/**
 * Without a map server, or without a network, the stops and the way are shown all the same. Pages show a `LazyMap`.
 */
export default function StopMap({ mapConfiguration, center, zoom, bounds, markers, path }: StopMapProps) {
  // A map doesn't outlive being hidden below another page.
  const [isShown, setIsShown] = useState(false)
  useLayoutEffect(() => {
    setIsShown(true)
    return () => setIsShown(false)
  }, [])
  const { tmsUrl, tilesets: [tileset] = [] } = mapConfiguration
  if (!isShown) return <div className={styles.map} />
  return (
    <MapContainer
      className={styles.map}
      center={toLatLng(center)}
      zoom={zoom}
      zoomSnap={0.25}
      zoomControl={false}
      attributionControl={false}
    >
      {tmsUrl && tileset && <TileLayer url={`${tmsUrl}/${tileset}/{z}/{x}/{y}.png`} />}
      <View center={center} zoom={zoom} bounds={bounds} />
      {path && <Polyline positions={path.map(toLatLng)} className={styles.path} />}
      {markers.map(marker => (
        <Pin {...marker} key={marker.key} />
      ))}
    </MapContainer>
  )
}
