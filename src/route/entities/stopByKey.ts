import type { RouteTables, Stop } from '../records'

/** Events name stops by their keys. */
export const findStopByKey = (
  { stops }: Pick<RouteTables, 'stops'>,
  key: string | undefined,
): Stop | undefined => (key ? Object.values(stops).find(stop => stop.key === key) : undefined)
