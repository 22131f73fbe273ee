import { DEFAULT_TIMEOUT_GPS_CALLBACK_MS, type PhoneCallArgs, type Position } from './calls'

type PositionArgs = PhoneCallArgs<'GPSManager', 'getLastKnownPosition'>

/** Reads the position and gives up after a while if the caller asked for that. */
export const readInTime = (args: PositionArgs, read: () => Promise<Position>): Promise<Position> =>
  'gpsTimeout' in args && args.gpsTimeout ? Promise.race([read(), giveUp()]) : read()

const giveUp = () =>
  new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('No position in time')), DEFAULT_TIMEOUT_GPS_CALLBACK_MS)
  })

/** The position that the web view knows by itself. */
export const readWebPosition = (geolocation: Geolocation | undefined): Promise<GeolocationPosition> =>
  new Promise((resolve, reject) => {
    if (!geolocation) throw new Error('This web view knows no position')
    geolocation.getCurrentPosition(resolve, reject)
  })
