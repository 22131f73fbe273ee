/** In stars. */
export const HIGHEST_RATING = 4
