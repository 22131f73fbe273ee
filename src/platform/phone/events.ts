import type { Push } from './calls'
import { Cancelled } from './handlers'
import type { PhoneEvents } from './phone'

export type Events = ReturnType<typeof createEvents>

export function createEvents() {
  type Listener = (detail: never) => void
  const listeners = new Map<keyof PhoneEvents, Set<Listener>>()
  return {
    on<Event extends keyof PhoneEvents>(event: Event, listener: (detail: PhoneEvents[Event]) => void) {
      const others = listeners.get(event) ?? new Set()
      listeners.set(event, others.add(listener))
      return () => {
        others.delete(listener)
      }
    },
    emit<Event extends keyof PhoneEvents>(
      ...[event, detail]: PhoneEvents[Event] extends undefined ? [Event] : [Event, PhoneEvents[Event]]
    ) {
      for (const listener of listeners.get(event) ?? []) listener(detail as never)
    },
  }
}

/** Waits for the next push. There is one waiting at most. */
export function createPushWaiter(events: Events): () => Promise<Push> {
  let cancel = () => {}
  return () =>
    new Promise((resolve, reject) => {
      cancel()
      const stop = events.on('push', resolve)
      cancel = () => {
        stop()
        reject(new Cancelled())
      }
    })
}
