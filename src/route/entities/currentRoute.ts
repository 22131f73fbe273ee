import type { Route, RouteTables } from '../records'

/** The driver's own route. The table also holds routes of others who visit the same customers. */
export const getCurrentRoute = ({ routes }: Pick<RouteTables, 'routes'>): Route | undefined =>
  Object.values(routes).find(({ etaRoute }) => !etaRoute)
