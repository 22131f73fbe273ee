import { createReducer } from '../../store/reducer'

export interface CameraState {
  readonly [field: string]: unknown
}

export const initialState: CameraState = {}

export const reducer = createReducer(initialState)

declare module '../../store/state' {
  interface RootState {
    readonly camera: ReturnType<typeof reducer>
  }
}
