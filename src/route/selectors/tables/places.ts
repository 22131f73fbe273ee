import { createSelector } from 'reselect'
import { byId } from '../../../server/answers'
import type { LocationNear } from '../../../server/operations/locations'
import type { Named } from '../../../server/records'
import { deriveEach } from '../../../store/deriveEach'
import type { RootState } from '../../../store/state'
import { sortByKey } from '../../../util/collections'
import type { LocationOptions } from '../../entities/state'
import type { Table } from '../../records'
import { extend } from './extend'
import type { JoinedLocation } from './joined'
import { entitiesField } from './read'
import { getAllAccountTypes, getAllLocationTypes, getRawLocations } from './tables'

const getLocations = deriveEach({
  items: createSelector([getRawLocations], locations => Object.values(locations)),
  inputs: [getAllLocationTypes, getAllAccountTypes],
  partsOf: (location, locationTypes, accountTypes) => ({
    location,
    locationType: locationTypes[location.locationType ?? ''],
    accountType: accountTypes[location.accountType ?? ''],
  }),
  make: ({ location, ...types }): JoinedLocation => extend(location, types),
})
export const getAllLocations = createSelector(
  [getLocations],
  (locations): Table<JoinedLocation> => byId(locations),
)

/** Where the driver can go, the nearest place first. */
export const getAllLocationsNear = createSelector(
  [entitiesField('locationsNear')],
  (locations): readonly LocationNear[] =>
    sortByKey(Object.values(locations), ({ distanceInMeters = 0 }) => distanceInMeters),
)

const getOptions = entitiesField('newLocation')
const NO_OPTIONS: readonly Named[] = []
const options = (name: keyof LocationOptions) => (state: RootState) => getOptions(state)[name] ?? NO_OPTIONS
/** What can be chosen for a new location. */
export const getLocationOrganization = options('organization')
export const getAddLocationType = options('locationType')
export const getLocationAccountType = options('accountType')
export const getLocationWindowType = options('windowType')
export const getLocationServiceTime = options('serviceTime')
