import { LOGIN } from '../../session/security/actions'
import { createReducer, replaceOn } from '../../store/reducer'
import { API_CALL_ENDED, API_CALL_REQUESTED, type ApiCall } from '../connectivity/actions'

interface NeededCall extends ApiCall {
  readonly isUnderWay: boolean
}

/**
 * Calls with the flag `isNeeded` that haven't brought what was asked for, by the set that they're answered on: a
 * newer one takes the place of the one before. They're asked again until they do, also after a restart.
 */
type NeededCallsState = Readonly<Record<string, NeededCall>>

const withEach = (state: NeededCallsState, change: (call: NeededCall) => NeededCall | undefined) =>
  Object.fromEntries(
    Object.entries(state).flatMap(([name, call]) => {
      const changed = change(call)
      return changed ? [[name, changed]] : []
    }),
  )

export const reducer = createReducer<NeededCallsState>(
  {},
  replaceOn(API_CALL_REQUESTED, (state, call) =>
    call.args.isNeeded ? { ...state, [call.actions.REQUESTED]: { ...call, isUnderWay: true } } : state,
  ),
  replaceOn(API_CALL_ENDED, (state, { id, isSettled }) =>
    Object.values(state).some(call => call.id === id)
      ? withEach(state, call => {
          if (call.id !== id) return call
          return isSettled ? undefined : { ...call, isUnderWay: false }
        })
      : state,
  ),
  // A full login asks for everything anew, perhaps for another driver.
  replaceOn(LOGIN.SUCCEEDED, (state, { args }) => (args.ignoreCallsAfterLogin ? state : {})),
)

/** What was under way died with the page. */
export const toStored = (state: NeededCallsState): NeededCallsState =>
  withEach(state, call => ({ ...call, isUnderWay: false }))

declare module '../../store/state' {
  interface RootState {
    readonly neededCalls: NeededCallsState
  }
}
