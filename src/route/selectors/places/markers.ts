import type { Id } from '../../records'
import type { Position } from './polyline'

/** A point on a map. */
export interface MapMarker {
  readonly key: string
  readonly position: Position
  readonly className: string
  /** Only of stops. */
  readonly sequenceNumber?: string
}

interface Place {
  readonly latitude?: number
  readonly longitude?: number
}
interface MarkedStop {
  readonly key: string
  readonly plannedSequenceNum?: number
  readonly location?: Place
}

const toPosition = ({ latitude = 0, longitude = 0 }: Place = {}): Position => [latitude, longitude]

export const toStopMarker = (
  { key, plannedSequenceNum, location }: MarkedStop,
  className: string,
): MapMarker => {
  const sequenceNumber = String(plannedSequenceNum ?? '')
  return { key: `${key}_${sequenceNumber}`, position: toPosition(location), className, sequenceNumber }
}

export const toLocationMarker = (location: Place & { readonly id: Id }): MapMarker => ({
  key: String(location.id),
  position: toPosition(location),
  className: 'number-icon',
})
