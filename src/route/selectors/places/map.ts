import { createSelector } from 'reselect'
import { getActiveStops, getPendingStops } from '../stops/stopRows'
import type { JoinedStop } from '../tables/joined'
import { routeField } from '../tables/read'
import { getCurrentStopKeyOnMap } from '../tables/stopFields'
import { type MapMarker, toStopMarker } from './markers'
import { decodePolyline, type Position } from './polyline'

const getStatusClass = ({ cancelCode, actualDeparture }: JoinedStop) => {
  if (cancelCode) return 'canceled'
  return actualDeparture ? 'done' : 'disabled'
}
export const getActiveStopsCoordinates = createSelector([getActiveStops], (stops): readonly MapMarker[] =>
  stops
    .filter(({ redeliveryStop }) => !redeliveryStop)
    .map(stop => toStopMarker(stop, `stop-marker ${getStatusClass(stop)}`)),
)
export const getPendingStopsCoordinates = createSelector([getPendingStops], (rows): readonly MapMarker[] =>
  rows.map(row => toStopMarker(row, 'number-icon')),
)

/** A break, for instance, takes place nowhere: the map needn't show that. */
export const isPlaced = ({ position: [latitude, longitude] }: MapMarker) => latitude !== 0 || longitude !== 0

const NO_STOP: Partial<JoinedStop> = {}
/** The stop whose card is shown on the map. */
const getCurrentStopOnMap = createSelector(
  [getActiveStops, getCurrentStopKeyOnMap],
  (stops, currentKey): Partial<JoinedStop> => stops.find(({ key }) => key === currentKey) ?? NO_STOP,
)

interface MapView {
  readonly center: Position
  /** The corners of what must be seen; a single point has none. */
  readonly bounds?: readonly [Position, Position]
}

/** As an encoded polyline. */
export const getRoutePath = routeField('routePath')

export const getRouteCenterCoordinates = createSelector([getRoutePath], (path = ''): MapView => {
  const points = decodePolyline(path)
  const [first] = points
  if (!first) return { center: [0, 0] }
  const middle = (axis: 0 | 1) => points.reduce((total, point) => total + point[axis], 0) / points.length
  const corner = (choose: typeof Math.min): Position =>
    points.reduce<Position>((far, point) => [choose(far[0], point[0]), choose(far[1], point[1])], first)
  const [lowest, highest] = [corner(Math.min), corner(Math.max)]
  const isPoint = lowest[0] === highest[0] && lowest[1] === highest[1]
  return isPoint ? { center: first } : { center: [middle(0), middle(1)], bounds: [lowest, highest] }
})
/** Centred on the stop whose card is shown, as far as its place is known. */
export const getCurrentMapCenter = createSelector(
  [getRouteCenterCoordinates, getCurrentStopOnMap],
  (view, { location }): MapView => ({
    ...view,
    center: [location?.latitude || view.center[0], location?.longitude || view.center[1]],
  }),
)
