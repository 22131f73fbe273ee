import { createReducer } from '../../store/reducer'

export interface LocalNotificationState {
  readonly [field: string]: unknown
}

export const initialState: LocalNotificationState = {}

export const reducer = createReducer(initialState)

declare module '../../store/state' {
  interface RootState {
    readonly localNotification: ReturnType<typeof reducer>
  }
}
