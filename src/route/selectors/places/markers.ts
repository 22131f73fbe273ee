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

/** The stop that was chosen to be next stands before all others, with a number below 0 that says nothing. */
export const getShownNumber = ({ plannedSequenceNum = -1 }: { readonly plannedSequenceNum?: number }) =>
  plannedSequenceNum < 0 ? undefined : plannedSequenceNum

export const toStopMarker = ({ key, location, ...stop }: MarkedStop, className: string): MapMarker => {
  const sequenceNumber = String(getShownNumber(stop) ?? '')
  return { key: `${key}_${sequenceNumber}`, position: toPosition(location), className, sequenceNumber }
}

export const toLocationMarker = (location: Place & { readonly id: Id }): MapMarker => ({
  key: String(location.id),
  position: toPosition(location),
  className: 'number-icon',
})
