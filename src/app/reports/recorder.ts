import type { Action } from '../../store/action'
import { mayCarrySecret } from './secrets'

const KEPT_ACTIONS = 20
const TRUNCATED = '<<TRUNCATED DATA>>'

export interface Recorder {
  record(action: Action): void
  /** The last actions, oldest first. */
  actions(): readonly Action[]
}

interface Settings {
  /** Types that would only fill the record. */
  readonly ignored: ReadonlySet<string>
  /** Types whose payload is big or private. */
  readonly truncated: ReadonlySet<string>
}

/** Remembers what happened last, for error reports. What may hold a password is not even kept in memory. */
export function createRecorder({ ignored, truncated }: Settings): Recorder {
  let kept: Action[] = []
  return {
    record(action) {
      if (ignored.has(action.type)) return
      const isHidden =
        action.payload !== undefined && (truncated.has(action.type) || mayCarrySecret(action.payload))
      kept = [...kept.slice(1 - KEPT_ACTIONS), isHidden ? { ...action, payload: TRUNCATED } : action]
    },
    actions: () => kept,
  }
}
