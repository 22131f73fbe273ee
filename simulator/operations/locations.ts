import { makeLocation } from '../factory'
import { distanceBetween } from '../geography'
import { ask, type Operations, post, projected, referred, type ServerCall } from '../operation'
import type { Location, Ref } from '../records'

interface Surroundings {
  position: { latitude: number; longitude: number }
  description?: string
}

function locationsNear(call: ServerCall<Surroundings>) {
  const { position, description = '' } = call.body
  const text = description.toLowerCase()
  return call.data.locations
    .filter(({ key, description }) => `${key} ${description}`.toLowerCase().includes(text))
    .map(location => ({ location, distanceInMeters: distanceBetween(position, location) }))
    .sort((a, b) => a.distanceInMeters - b.distanceInMeters)
    .slice(0, call.criteria.maxResults)
    .map(({ location, distanceInMeters }) => ({
      location: projected(call, location),
      distanceInMeters,
      distanceInKilometers: distanceInMeters / 1000,
      distanceInMiles: distanceInMeters / 1609.344,
    }))
}

type NewLocation = Partial<Omit<Location, 'organization' | 'locationType' | 'accountType'>> & {
  key: string
  organization: Ref
  locationType: Ref
  accountType?: Ref
  timeWindowType?: Ref
}

/** Until the office puts it on the map, a new customer is where the warehouse is. */
function addLocation({ data, body }: ServerCall<NewLocation>) {
  if (data.locations.some(({ key }) => key === body.key)) return
  const { organization, locationType, accountType, timeWindowType: _, ...fields } = body
  const [warehouse] = data.locations
  data.locations.push(
    makeLocation(data, {
      ...fields,
      latitude: warehouse?.latitude,
      longitude: warehouse?.longitude,
      organization: referred(data.lookups.Organization, organization),
      locationType: referred(data.lookups.LocationType, locationType),
      accountType: referred(data.lookups.AccountType, accountType),
    }),
  )
}

export const locationOperations = {
  fetchLocationsNear: ask('/Location/Near', locationsNear, ['position']),
  addLocation: post('/Location', addLocation, ['key', 'organization', 'locationType']),
} satisfies Operations
