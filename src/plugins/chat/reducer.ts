import { createReducer, on } from '../../store/reducer'
import { CHAT_AVAILABLE, CHAT_UNAVAILABLE, RESET_CHAT_REDUCER_STATE } from './actions'

/** The chat is an app of its own: here is known only whether it's there. */
interface ChatState {
  readonly isAvailable: boolean
  readonly notificationCount: number
}

const initialState: ChatState = { isAvailable: false, notificationCount: 0 }

export const reducer = createReducer<ChatState>(
  initialState,
  on(CHAT_AVAILABLE, chat => {
    chat.isAvailable = true
  }),
  on(CHAT_UNAVAILABLE, chat => {
    chat.isAvailable = false
  }),
  on(RESET_CHAT_REDUCER_STATE, () => initialState),
)

declare module '../../store/state' {
  interface RootState {
    readonly chat: ReturnType<typeof reducer>
  }
}
