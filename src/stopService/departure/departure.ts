import { type AnyQueueItem, pushMultipleItems } from '../../calls/queue/actions'
import type { Time } from '../../server/records'
import type { Action } from '../../store/action'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'

export interface Leaving {
  readonly stopKeys: readonly string[]
  /** That of the tap. */
  readonly actualDeparture: Time
}

/** What the server has to hear of the selected stop when it's over: items for the queue, often none. */
export type StopWrite<Args extends readonly unknown[] = []> = (
  state: RootState,
  ...args: Args
) => readonly Action<AnyQueueItem>[]

/** What keeps the driver at the stop, and how that's said. */
export interface Obstacle {
  readonly isInTheWay: (state: RootState) => boolean
  readonly tell: Sendable
}

export const findObstacle = (state: RootState, obstacles: readonly Obstacle[]) =>
  obstacles.find(({ isInTheWay }) => isInTheWay(state))

/** How a stop is left: ordered tables with rows of many rooms. */
export interface Departure {
  /** Asked once the last quantities are known. The first that's in the way answers the tap. */
  readonly obstacles: readonly Obstacle[]
  /** What keeps the driver there when the stop has ended otherwise. */
  readonly afterwards: readonly Obstacle[]
  /** Queued together: after a crash the server hears of all or of nothing. */
  readonly writes: readonly StopWrite<[Leaving]>[]
  /** The same for a stop that is left together with others: their departure is one. */
  readonly writesInGroup: readonly StopWrite[]
  /** What is settled with the customer however the stop ends. */
  readonly settlements: readonly StopWrite[]
}

export const queueAll =
  <Args extends readonly unknown[]>(writes: readonly StopWrite<Args>[], ...args: Args) =>
  ({ state }: Now) => {
    const items = writes.flatMap(write => write(state, ...args))
    return items.length > 0 ? pushMultipleItems(items) : undefined
  }
