import type { ApiCallName, ArgsOf, CallContext, DataOf } from '../../server/callServer'
import type { Answer } from '../../server/http'
import { call, read } from '../../store/effects'
import { services } from '../services'
import type { ApiCall } from './actions'
import { defaultHeaders, serverSelector } from './selectors'

interface Call<Name extends ApiCallName> extends Pick<ApiCall, 'timeoutMS'> {
  readonly callName: Name
  readonly args: ArgsOf<Name> & { readonly server?: string }
}

/** Whom a call asks, and as whom, at this moment. */
export function* readCallContext({ args, timeoutMS }: Pick<Call<ApiCallName>, 'args' | 'timeoutMS'>) {
  const address = args.server ?? (yield* read(serverSelector))
  const headers = yield* read(defaultHeaders)
  return { address, headers, timeoutMS } satisfies CallContext
}

/** Asks the server and gives back what came of it, without a word to anybody else. */
export function* performCall<Name extends ApiCallName>(request: Call<Name>, context?: CallContext) {
  const { callServer } = yield* services()
  const { callName, args } = request
  return (yield* call(callServer, callName, args, context ?? (yield* readCallContext(request)))) as Answer<
    DataOf<Name>
  >
}
