import { createReducer, on, replaceOn } from '../../store/reducer'
import { END_BREAK, END_LUNCH, START_BREAK, START_DUTY, START_LUNCH } from '../actions'
import { type Pause, REMINDED, REMOVE, SCHEDULE } from './actions'

/** The reminders of a pause that is to come. */
interface Reminders {
  /** From when the minutes count, in ms. */
  readonly since: number
  /** The latest one that was due. */
  readonly last: number
}

interface LocalNotificationState {
  /** The notices that the phone will show by itself, by their ids. */
  readonly type: Readonly<Record<string, string>>
  readonly reminders: { readonly [Each in Pause]?: Reminders }
}

export const reducer = createReducer<LocalNotificationState>(
  { type: {}, reminders: {} },
  on(SCHEDULE.SUCCEEDED, (state, { args: { id } }) => {
    state.type[id] = id
  }),
  on(REMOVE.SUCCEEDED, (state, { args: { id } }) => {
    delete state.type[id]
  }),

  replaceOn([START_DUTY.QUEUED, END_LUNCH.QUEUED, END_BREAK.QUEUED], (state, _, { at: since = 0 }) => ({
    ...state,
    reminders: { lunch: { since, last: 0 }, break: { since, last: 0 } },
  })),
  on(START_LUNCH.QUEUED, ({ reminders }) => {
    delete reminders.lunch
  }),
  on(START_BREAK.QUEUED, ({ reminders }) => {
    delete reminders.break
  }),
  on(REMINDED, ({ reminders }, { pause, minute }) => {
    const running = reminders[pause]
    if (running) running.last = minute
  }),
)

declare module '../../store/state' {
  interface RootState {
    readonly localNotification: ReturnType<typeof reducer>
  }
}
