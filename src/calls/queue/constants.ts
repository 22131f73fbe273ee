import { unlessTest } from '../../util/timings'

/** Pause after a run, in which new items gather for the next one. */
export const QUEUE_ACCUMULATION_TIMEOUT_MS = unlessTest(1000, 0)
/** How long the server may take for one write. */
export const QUEUE_REQUEST_TIMEOUT_MS = unlessTest(180_000, 2000)
/** After this time without a reason the queue tries again by itself. */
export const QUEUE_REACTIVATION_INTERVAL_MS = unlessTest(120_000, 600)
/** Pause after a write over which the server failed; each further one is twice as long. */
export const QUEUE_FIRST_RETRY_INTERVAL_MS = unlessTest(20_000, 50)
/** Before a write is given up over which the server fails, it's tried so often, and over so long a time. */
export const QUEUE_TRIES = 5
export const QUEUE_TRYING_TIME_MS = unlessTest(120_000, 300)
