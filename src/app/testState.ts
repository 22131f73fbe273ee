import type { RootState } from '../store/state'
import { stateModules } from './modules'

/** The state of an app that was just installed, but for the given branches. */
export const stateWith = (branches: Partial<RootState>): RootState => ({
  ...(Object.fromEntries(
    Object.entries(stateModules).map(([key, { reducer }]) => [key, reducer.initialState]),
  ) as unknown as RootState),
  ...branches,
})
