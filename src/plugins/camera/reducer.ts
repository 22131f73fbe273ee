import { createReducer } from '../../store/reducer'

export const reducer = createReducer<{ readonly [field: string]: unknown }>({})

declare module '../../store/state' {
  interface RootState {
    readonly camera: ReturnType<typeof reducer>
  }
}
