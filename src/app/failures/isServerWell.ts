import { performCall } from '../../calls/connectivity/performCall'
import { isFailed } from '../../server/http'

/** Whether the server knows the session, and answers from its database. */
export function* isServerWell() {
  return !isFailed(yield* performCall({ callName: 'fetchUserConfiguration', args: {} }))
}
