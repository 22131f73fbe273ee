import { createRequestActionSet } from '../store/requestActionSet'
import type { API_CALL_NAMES } from './callNames'
import type { ApiCallName, ArgsOf, DataOf } from './callServer'

/** What a caller may say of a call beside its arguments. */
export interface CallFlags {
  /** The address to ask instead of the usual server. */
  readonly server?: string
  /** The driver needn't see that the app is waiting. */
  readonly ignoreLoadingFeedback?: boolean
  /** What it brings can't be done without: the call is sent again until it has come (`calls/neededCalls`). */
  readonly isNeeded?: boolean
  /** It was needed and didn't come. The driver has heard of that. */
  readonly isRepeated?: boolean
  /** The call comes from the request queue, which sends it again by itself. */
  readonly isQueueAction?: boolean
  /** The call was changed for an older server and is sent for the second time. */
  readonly retried?: boolean
  /** A silent login: the calls that usually follow a login aren't needed. */
  readonly ignoreCallsAfterLogin?: boolean
  /** A reload in the background leaves the driver on the page. */
  readonly preventNavigationOnSuccess?: boolean
}

/**
 * The set on which a server call is answered. `Context` is what the arguments say beside what the server needs:
 * it's for the reducers and routines that hear of the call.
 */
export const createCallSet = <Name extends ApiCallName, Context = unknown>(prefix: string, name: string) =>
  createRequestActionSet<ArgsOf<Name> & CallFlags & Context, DataOf<Name>>(prefix, name)

/**
 * Makes the sets on which server calls of the same names are answered. `Context` is what the arguments say beside
 * what the server needs.
 */
export const createAnswers =
  (prefix: string) =>
  <Name extends keyof typeof API_CALL_NAMES, Context = unknown>(name: Name) =>
    createCallSet<(typeof API_CALL_NAMES)[Name], Context>(prefix, name)
