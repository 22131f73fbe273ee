import { createSelector } from 'reselect'
import { getDownloadLocationOffline } from '../../../configuration/selectors'
import type { Id, LocationRecord } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { findStopByKey } from '../../entities/stopByKey'
import { getAllVisibleStopTypes } from '../stops/stops'
import { getAllLocationsNear } from '../tables/places'
import { getLocationsNearQuery, getSelectedStopTypeId } from '../tables/stopFields'
import { getAllLocationsOffline } from '../tables/tables'
import { type MapMarker, toLocationMarker } from './markers'

/** More aren't offered at once. */
const MAX_LOCATIONS = 20

const getOfflineLocations = createSelector(
  [getAllLocationsOffline, getLocationsNearQuery],
  (locations, query): readonly LocationRecord[] => {
    const text = query.toUpperCase()
    const found = ({ description = '', key = '' }: LocationRecord) =>
      description.toUpperCase().includes(text) || key.toUpperCase().includes(text)
    return Object.values(locations).filter(found).slice(0, MAX_LOCATIONS)
  },
)
/** The server has searched these already. */
const getNearLocations = createSelector([getAllLocationsNear], (locations): readonly LocationRecord[] =>
  locations.slice(0, MAX_LOCATIONS),
)
/** Where a stop can be added. */
export const getAllLocationsFromQuery = (state: RootState): readonly LocationRecord[] =>
  getDownloadLocationOffline(state) ? getOfflineLocations(state) : getNearLocations(state)
export const getLocationCoordinates = createSelector(
  [getAllLocationsFromQuery],
  (locations): readonly MapMarker[] => locations.map(toLocationMarker),
)

interface StopToAdd {
  readonly routeId: Id
  readonly locationId: Id
  readonly stopTypeId: Id
}
/** Of the same stop, when the server was asked for it before and hasn't said that it's there. */
export function getUnansweredStopKey({ route }: RootState, stop: StopToAdd): string | undefined {
  const { unansweredStop: asked, entities } = route.entities
  const isSame =
    asked?.routeId === stop.routeId &&
    asked.locationId === stop.locationId &&
    asked.stopTypeId === stop.stopTypeId
  return isSame && !findStopByKey(entities, asked.stopKey) ? asked.stopKey : undefined
}

export const getStopTypesWithSelection = createSelector(
  [getAllVisibleStopTypes, getSelectedStopTypeId],
  (stopTypes, selectedId) => stopTypes.map(type => ({ ...type, isSelected: type.id === selectedId })),
)
