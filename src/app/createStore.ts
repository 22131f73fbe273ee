import { combineReducers, configureStore, type Middleware, Tuple } from '@reduxjs/toolkit'
import createSagaMiddleware from 'redux-saga'
import { LOAD } from '../persistence/actions'
import { type Clock, timeText } from '../platform/clock'
import { type Action, is } from '../store/action'
import type { Reducer } from '../store/reducer'
import { type Sendable, sendAll } from '../store/sendable'
import type { RootState } from '../store/state'
import { stateModules } from './modules'
import type { Recorder } from './reports/recorder'
import { restoreState } from './restoreState'

interface Settings {
  readonly clock: Clock
  readonly recorder: Recorder
  readonly onError: (error: unknown) => void
}

export type AppStore = ReturnType<typeof createStore>['store']

export function createStore({ clock, recorder, onError }: Settings) {
  const routines = createSagaMiddleware()

  /** Lets functions and lists be dispatched like single actions. */
  const sendables: Middleware = store => next => sent =>
    sendAll(sent as Sendable, () => ({ state: store.getState(), now: timeText(clock.now()) }), next)

  /** A reducer that fails leaves the state as it was, and the one who dispatched goes on. */
  const errorCatcher: Middleware = () => next => action => {
    try {
      return next(action)
    } catch (error) {
      onError(error)
      return action
    }
  }

  const stamp: Middleware = () => next => action => {
    const stamped = { ...(action as Action), at: clock.now() }
    recorder.record(stamped)
    return next(stamped)
  }

  const store = configureStore({
    reducer: rootReducer,
    middleware: () => new Tuple(sendables, errorCatcher, routines, stamp),
    devTools: import.meta.env.DEV,
  })
  return { store, routines }
}

const reduceBranches = combineReducers(
  Object.fromEntries(Object.entries(stateModules).map(([key, module]) => [key, module.reducer])) as never,
) as unknown as Reducer<RootState>

const rootReducer = (state: RootState | undefined, action: Action): RootState =>
  reduceBranches(state && is(action, LOAD) ? restoreState(state, action.payload) : state, action)
