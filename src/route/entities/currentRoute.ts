import type { Route, RouteTables } from '../records'

/** The one that is driven: the others in the table are other drivers'. */
export const getCurrentRoute = ({ routes }: Pick<RouteTables, 'routes'>): Route | undefined =>
  Object.values(routes).find(({ etaRoute }) => !etaRoute)
