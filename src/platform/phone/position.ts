import { DEFAULT_TIMEOUT_GPS_CALLBACK_MS, type PhoneCallArgs, type Position } from './calls'
import { inTime } from './handlers'

type PositionArgs = PhoneCallArgs<'GPSManager', 'getLastKnownPosition'>

/** Reads the position and gives up after a while if the caller asked for that. */
export const readInTime = (args: PositionArgs, read: () => Promise<Position>): Promise<Position> =>
  'gpsTimeout' in args && args.gpsTimeout
    ? inTime(read(), DEFAULT_TIMEOUT_GPS_CALLBACK_MS, 'No position in time')
    : read()

/** The position that the web view knows by itself. */
export const readWebPosition = (geolocation: Geolocation | undefined): Promise<GeolocationPosition> =>
  new Promise((resolve, reject) => {
    if (!geolocation) throw new Error('This web view knows no position')
    geolocation.getCurrentPosition(resolve, reject)
  })
