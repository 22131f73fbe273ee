import { createReducer, on } from '../../store/reducer'
import { REGISTER, UPDATE_LAST_SEQUENCE } from './actions'

interface PushNotificationState {
  /** Number of the last notification that was handled. It counts up per push key. */
  readonly lastSequence: number
  /** Under which the phone gets its pushes. */
  readonly pushKey?: string
}

export const reducer = createReducer<PushNotificationState>(
  { lastSequence: 0 },
  on(UPDATE_LAST_SEQUENCE, (state, sequence) => {
    state.lastSequence = sequence
  }),
  on(REGISTER.SUCCEEDED, (state, { data }) => {
    if (data !== state.pushKey) state.lastSequence = 0
    state.pushKey = data
  }),
)

declare module '../../store/state' {
  interface RootState {
    readonly pushNotification: ReturnType<typeof reducer>
  }
}
