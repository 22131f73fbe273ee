import { READ_CURRENT_LOCATION_TO_WAZE, requestPluginCall } from '../../calls/phone/actions'
import { getLastPosition } from '../../calls/phone/selectors'
import { getAccuracyMetersToIgnorePosition } from '../../configuration/selectors'
import {
  GPS,
  GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
  WAZE,
  WAZE_NAVIGATE_BY_POSITION_FUNCTION,
} from '../../platform/phone/calls'
import { getSelectedStopLocation } from '../../route/selectors'
import type { Now } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { GO_TO_WAZE_NAVIGATION } from '../../ui/actions'
import { hint } from '../../ui/notification/actions'

interface Place {
  readonly latitude?: number
  readonly longitude?: number
}

/** The way there is left to the phone's navigation app, which wants to know from where. */
export function navigateTo({ latitude, longitude }: Place, accuracyMetersToIgnorePosition?: number) {
  if (!latitude || !longitude) return hint('driver.location.withnocoord')
  return requestPluginCall(
    GPS,
    GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
    {
      destinationLocation: { lat: latitude, lng: longitude },
      accuracyMetersToIgnorePosition,
    },
    READ_CURRENT_LOCATION_TO_WAZE,
  )
}

export const navigateToSelectedStop = ({ state }: Now) =>
  navigateTo(getSelectedStopLocation(state), getAccuracyMetersToIgnorePosition(state))

export const directionsRoutine = [
  latest(READ_CURRENT_LOCATION_TO_WAZE.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now) => {
    // Where the phone doesn't know its position, the last one that it knew must do.
    const { latitude, longitude } = getLastPosition(state)
    const originLocation = { lat: latitude, lng: longitude }
    return requestPluginCall(
      WAZE,
      WAZE_NAVIGATE_BY_POSITION_FUNCTION,
      { originLocation, destinationLocation: args.destinationLocation },
      GO_TO_WAZE_NAVIGATION,
    )
  }),
] satisfies Routine
