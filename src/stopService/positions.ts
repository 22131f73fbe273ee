import {
  READ_CURRENT_LOCATION_TO_ARRIVE,
  READ_CURRENT_LOCATION_TO_DEPART,
  READ_CURRENT_LOCATION_TO_SIGN,
  READ_CURRENT_LOCATION_TO_START_SERVICE,
  requestPluginCall,
  type StopPositionArgs,
} from '../calls/phone/actions'
import { pushItem } from '../calls/queue/actions'
import {
  AVAILABLE_GPS_PROVIDERS_ON_SERVER,
  GPS,
  GPS_GET_ACCURATE_POSITION_FUNCTION,
  NEWER_GPS_PROVIDERS,
  type Position,
} from '../platform/phone/calls'
import {
  ARRIVE_STOP,
  DEPART_STOP,
  SEND_STOP_GEOLOCATION,
  SEND_STOP_SIGNATURE,
  START_SERVICE,
} from '../route/actions'
import { gpsProvidersEnabled } from '../session/featureToggle/selectors'
import type { Now } from '../store/state'
import { every, type Routine } from '../store/watch'

const LONGEST_DELAY_MS = 5 * 60_000

/** Older servers know only two kinds of positions: each newer one stands for one of them. */
function toKnownProvider(provider: string): string {
  const known: readonly string[] = AVAILABLE_GPS_PROVIDERS_ON_SERVER
  const newer: readonly string[] = NEWER_GPS_PROVIDERS
  return known.includes(provider) ? provider : (known[newer.indexOf(provider)] ?? 'NETWORK')
}

/** Phones without a position say that they are at 0°, and one found much later is that of another place. */
const isUsable = ({ latitude, longitude, timestamp }: Position, requestedAt: string) =>
  latitude && longitude && !(new Date(timestamp ?? 0).getTime() - Date.parse(requestedAt) > LONGEST_DELAY_MS)

/** Where the driver was at each kind of event: the answer to the phone's reading, and the call that brings it. */
const POSITIONS = [
  { event: ARRIVE_STOP, reading: READ_CURRENT_LOCATION_TO_ARRIVE, callName: 'sendStopGeolocation' },
  {
    event: START_SERVICE,
    reading: READ_CURRENT_LOCATION_TO_START_SERVICE,
    callName: 'sendStopServiceGeolocation',
  },
  {
    event: SEND_STOP_SIGNATURE,
    reading: READ_CURRENT_LOCATION_TO_SIGN,
    callName: 'sendStopSignatureGeolocation',
  },
  { event: DEPART_STOP, reading: READ_CURRENT_LOCATION_TO_DEPART, callName: 'sendStopDepartureGeolocation' },
] as const

/** Takes the position from the answer itself: by now the phone may have read a newer one for another event. */
const sendPosition =
  (callName: (typeof POSITIONS)[number]['callName'], args: StopPositionArgs, position: Position) =>
  ({ state }: Now) => {
    const { routeId, stopKeys, requestedAt } = args
    if (!isUsable(position, requestedAt)) return
    const { latitude, longitude, accuracy = 0 } = position
    const provider = position.provider?.toUpperCase() ?? 'NETWORK'
    return pushItem(
      callName,
      {
        routeId,
        stopKeys,
        latitude,
        longitude,
        accuracy,
        provider: gpsProvidersEnabled(state) ? provider : toKnownProvider(provider),
      },
      SEND_STOP_GEOLOCATION,
    )
  }

export const positionRoutine: Routine = POSITIONS.map(({ event, reading, callName }) => [
  every(event.QUEUED, ({ payload: { args } }) => ({ now }: Now) => {
    const { routeId, stopKeys } = args
    return requestPluginCall(
      GPS,
      GPS_GET_ACCURATE_POSITION_FUNCTION,
      { routeId, stopKeys, requestedAt: now },
      reading,
    )
  }),
  every(reading.SUCCEEDED, ({ payload: { args, data } }) => sendPosition(callName, args, data)),
])
