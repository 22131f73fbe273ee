import 'leaflet/dist/leaflet.css'
import {
  DivIcon,
  type FitBoundsOptions,
  type LatLngTuple,
  type Layer,
  Map as LeafletMap,
  Marker,
  Polyline,
  TileLayer,
} from 'leaflet'
import { useEffect, useRef, useState } from 'react'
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

/** Hundreds of pins take a while: the page around them is there first. Gives back how to call it off. */
function runAfterPaint(work: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(work)
  })
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}

/** Puts something on the map. What it gives takes it away again. */
function put(layer: Layer, map: LeafletMap) {
  layer.addTo(map)
  return () => {
    layer.remove()
  }
}

interface OnMap {
  readonly map: LeafletMap
}

function Tiles({ map, url }: OnMap & { readonly url: string }) {
  useEffect(() => put(new TileLayer(url), map), [map, url])
  return null
}

function Path({ map, points }: OnMap & { readonly points: readonly Position[] }) {
  useEffect(() => put(new Polyline(points.map(toLatLng), { className: styles.path }), map), [map, points])
  return null
}

function Pin({
  map,
  position: [latitude, longitude],
  className,
  sequenceNumber = '',
  isChosen = false,
}: OnMap & StopMarker) {
  useEffect(() => {
    const text = document.createElement('b')
    text.textContent = sequenceNumber
    const icon = new DivIcon({
      className: isChosen ? `${className} chosen` : className,
      html: text,
      iconSize: [...PIN],
      iconAnchor: [PIN[0] / 2, PIN[1]],
    })
    const zIndexOffset = isChosen ? 1000 : 0
    return put(
      new Marker([latitude, longitude], { icon, zIndexOffset, interactive: false, keyboard: false }),
      map,
    )
  }, [map, latitude, longitude, className, sequenceNumber, isChosen])
  return null
}

function View({ map, center, zoom, bounds }: OnMap & Pick<StopMapProps, 'center' | 'zoom' | 'bounds'>) {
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
  const frame = useRef<HTMLDivElement>(null)
  const [map, setMap] = useState<LeafletMap>()
  useEffect(() => {
    let built: LeafletMap | undefined
    const cancel = runAfterPaint(() => {
      if (!frame.current) return
      built = new LeafletMap(frame.current, {
        zoomSnap: 0.25,
        maxZoom: 18,
        zoomControl: false,
        attributionControl: false,
      })
      setMap(built)
    })
    return () => {
      cancel()
      built?.remove()
      setMap(undefined)
    }
  }, [])
  const { tmsUrl, tilesets: [tileset] = [] } = mapConfiguration
  return (
    <div ref={frame} className={styles.map}>
      {map && (
        <>
          {tmsUrl && tileset && <Tiles map={map} url={`${tmsUrl}/${tileset}/{z}/{x}/{y}.png`} />}
          <View map={map} center={center} zoom={zoom} bounds={bounds} />
          {path && <Path map={map} points={path} />}
          {markers.map(marker => (
            <Pin {...marker} map={map} key={marker.key} />
          ))}
        </>
      )}
    </div>
  )
}
