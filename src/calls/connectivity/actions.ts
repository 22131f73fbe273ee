import type { ApiCallName, ArgsOf, DataOf } from '../../server/callServer'
import type { CallFlags } from '../../server/callSet'
import { type Action, type ActionType, action } from '../../store/action'
import { createRequestActionSet, type Failure, type RequestActionSet } from '../../store/requestActionSet'
import { createId } from '../../util/id'

export interface ApiCall<Name extends ApiCallName = ApiCallName> {
  readonly id: string
  readonly callName: Name
  readonly args: ArgsOf<Name> & CallFlags
  readonly actions: RequestActionSet
  readonly timeoutMS?: number
  /** The session had expired. The call goes out again after a silent login. */
  readonly isAfterRelogin?: boolean
  /** Even then it was refused as if there were no session, and there is one: if that happens again, it's given up. */
  readonly isSessionChecked?: boolean
  /** A queued write that failed often. The server has just answered another call: if it fails again, it's given up. */
  readonly isLastTry?: boolean
}

export const API_CALL_REQUESTED = 'connectivity/API_CALL_REQUESTED' as ActionType<ApiCall>
/** The call with this id has been answered, in whatever way. */
export const API_CALL_ENDED = 'connectivity/API_CALL_ENDED' as ActionType<{
  readonly id: string
  /** It brought what was asked for, or the server will never have it. */
  readonly isSettled: boolean
}>
export const endApiCall = action(API_CALL_ENDED, (id: string, isSettled: boolean) => ({ id, isSettled }))

/** Asks the server. The answer comes on the action set, with all that the set says of the arguments. */
export const requestApiCall = <Name extends ApiCallName, Args extends ArgsOf<Name> & CallFlags>(
  callName: Name,
  args: NoInfer<Args>,
  actions: RequestActionSet<Args, DataOf<Name>>,
  timeoutMS?: number,
): Action<ApiCall> => ({
  type: API_CALL_REQUESTED,
  payload: {
    id: createId(),
    callName,
    args,
    actions: actions as unknown as RequestActionSet,
    timeoutMS,
  },
})

export const fulfillApiCall = <Args, Data>(
  type: ActionType<{ readonly args: Args; readonly data: Data }>,
  args: Args,
  data: Data,
): Action<{ args: Args; data: Data }> => ({ type, payload: { args, data } })

export const failApiCall = <Args>(
  type: ActionType<{ readonly args: Args; readonly error: Failure }>,
  args: Args,
  error: Failure,
): Action<{ args: Args; error: Failure }> => ({ type, payload: { args, error } })

export const NETWORK_ON = 'connectivity/NETWORK_ON' as ActionType
export const networkOn = action(NETWORK_ON)
export const NETWORK_OFF = 'connectivity/NETWORK_OFF' as ActionType
export const networkOff = action(NETWORK_OFF)
export const SERVER_ON = 'connectivity/SERVER_ON' as ActionType
export const serverOn = action(SERVER_ON)
export const SERVER_OFF = 'connectivity/SERVER_OFF' as ActionType
export const serverOff = action(SERVER_OFF)
export const GPS_ON = 'connectivity/GPS_ON' as ActionType
export const gpsOn = action(GPS_ON)
export const GPS_OFF = 'connectivity/GPS_OFF' as ActionType
export const gpsOff = action(GPS_OFF)

export const SERVER_CONNECTIVITY = createRequestActionSet<
  ArgsOf<'serverConnectivity'> & CallFlags,
  DataOf<'serverConnectivity'>
>('connectivity', 'SERVER_CONNECTIVITY')
