import type { CallFlags } from '../calls/connectivity/actions'
import { createRequestActionSet } from '../store/requestActionSet'
import type { API_CALL_NAMES } from './callNames'
import type { ApiCallName, ArgsOf, DataOf } from './callServer'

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
