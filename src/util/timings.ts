/** Gives the second value in tests, so that they needn't wait as long as a driver does. */
export const unlessTest = <Value>(normal: Value, inTests: Value): Value =>
  import.meta.env.MODE === 'test' ? inTests : normal

/** In ms. */
export const timings = {
  /** Longest time for which a change waits to be stored. */
  storageWrite: 10_000,
  /** Longest time for which what is to be sent waits until it's stored: a storage may never answer. */
  longestSaving: 10_000,
  /** Longest time for which a crashed page stays open to report the crash. */
  longestCrashReport: 5_000,
  /** Longest time for which a thread is given to work something out: one that the phone has ended never answers. */
  longestJob: 10_000,
  /** Longest time for which a route's start or end waits for its answer: then the driver is told, and can tap again. */
  longestRouteReport: 60_000,
  /** Longest time for which a login may have to wait for the logout before it. */
  longestLogout: 5_000,
  /** Longest time for which a driver who signs out waits until all is sent. */
  longestSignOut: 30_000,
}
