export interface Clock {
  /** Milliseconds since 1970. */
  now(): number
}

export const systemClock: Clock = { now: () => Date.now() }

/** The form in which every event time is stored and sent: ISO 8601 in UTC with milliseconds. */
export const timeText = (ms: number): string => new Date(ms).toISOString()
