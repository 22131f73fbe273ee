import { createReducer, replaceOn } from '../../store/reducer'
import { type Notice, REMOVE_NOTIFICATION, REQUEST_NOTIFICATION } from './actions'

interface NotificationState {
  /** The one on screen. */
  readonly notice?: Notice
}

export const reducer = createReducer<NotificationState>(
  {},
  replaceOn(REQUEST_NOTIFICATION, (_, notice) => ({ notice })),
  replaceOn(REMOVE_NOTIFICATION, () => ({})),
)

/** Not stored: after a restart a notice would be old news. */
export const toStored = false

declare module '../../store/state' {
  interface RootState {
    readonly notification: ReturnType<typeof reducer>
  }
}
