/*
 * Takes each requested API call from request to answer, and keeps the server's on/off state in
 * step with what the calls find. Success goes out on the call's own action set, failure to the
 * first handler that applies. Changes of network or server state come back in here as
 * notifications, or as a probe of the server.
 */
import { isRefusal } from '../../server/apiError'
import { type Answer, isFailed } from '../../server/http'
import { getLoginTime, isLoginOver } from '../../session/security/selectors'
import { getServer } from '../../session/settings/selectors'
import { isSameServer } from '../../session/settings/serverAddress'
import type { ActionOf } from '../../store/action'
import { read, send } from '../../store/effects'
import type { RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import {
  NOTIFICATION_SPEC_CONNECTIVITY_LOST,
  NOTIFICATION_SPEC_CONNECTIVITY_RESTORED,
  NOTIFICATION_TYPE_POSITIVE,
  requestNotification,
} from '../../ui/notification/actions'
import { getCurrentNavigation } from '../../ui/selectors'
import {
  API_CALL_REQUESTED,
  endApiCall,
  fulfillApiCall,
  NETWORK_OFF,
  NETWORK_ON,
  requestApiCall,
  SERVER_CONNECTIVITY,
  SERVER_OFF,
  SERVER_ON,
  serverOff,
  serverOn,
} from './actions'
import type { ErrorHandler, FailedCall } from './failedCall'
import { performCall, readCallContext } from './performCall'
import { isNetworkOn, isServerOn, serverSelector, wasConnected } from './selectors'

const LOGGED_OUT: Answer = { error: { message: 'Logged out before the server answered' } }

function* runApiCall(
  handlers: readonly ErrorHandler[],
  { payload: request }: ActionOf<typeof API_CALL_REQUESTED>,
) {
  const { id, args, actions } = request
  // What follows from the request may already change the address: a logout forgets it.
  const context = yield* readCallContext(request)
  const home = yield* read(getServer)
  const session = yield* read(getLoginTime)
  yield* send({ type: actions.REQUESTED, payload: { args } })
  const given = yield* performCall(request, context)
  // A login that succeeds too late becomes a failure, so no SUCCEEDED goes out for it; one that
  // failed anyway keeps its own error.
  const isOver = request.callName === 'login' && (yield* read(isLoginOver, args))
  const answer = isOver && !isFailed(given) ? LOGGED_OUT : given
  // Success and refusal both settle the call, so a needed one is forgotten; after other failures
  // it stays, to be asked again. This goes out before the answer, so the call no longer counts as
  // pending when that arrives.
  yield* send(endApiCall(id, !isFailed(answer) || isRefusal(answer.error)))

  const server = yield* read(serverSelector)
  // A login, or a lost session, may have changed the address meanwhile, but not the server.
  const isElsewhere = !(args.server === undefined
    ? isSameServer(home, yield* read(getServer))
    : isSameServer(args.server, server))
  const wasOn = yield* read(isServerOn)
  if (!isFailed(answer)) {
    if (!wasOn && !isElsewhere) yield* send(serverOn())
    yield* send(fulfillApiCall(actions.SUCCEEDED, args, answer.data))
    return
  }
  const { error } = answer
  const isUnreachable = error.connectivityError === true
  // Only the step from on to off is sent. If this same server was off already, nothing goes out
  // and `isKnownUnreachable` is false.
  if (isUnreachable && wasOn && !isElsewhere) yield* send(serverOff())
  // Who asks another address says itself that nobody answers there.
  const isKnownUnreachable = isUnreachable && (wasOn || isElsewhere)
  yield* handleFailure(handlers, { ...request, error, session, server, isElsewhere, isKnownUnreachable })
}

function* handleFailure(handlers: readonly ErrorHandler[], failed: FailedCall) {
  // Both functions are called without their object, so a handler can't use `this`. When none
  // applies, nothing is sent.
  for (const { applies, handle } of handlers) {
    if (yield* read((state: RootState) => applies(failed, state))) return yield* handle(failed)
  }
}

function* isOnSettingsPage() {
  return (yield* read(getCurrentNavigation))?.component === 'SettingsPage'
}

function* onConnectionLost() {
  // There the driver types the address: it need not answer yet.
  if ((yield* isOnSettingsPage()) && (yield* read(isNetworkOn))) return
  yield* send(requestNotification({ spec: NOTIFICATION_SPEC_CONNECTIVITY_LOST }))
}

function* onConnectionBack() {
  if (!(yield* read(isServerOn))) {
    // An answer makes `runApiCall` send `serverOn`, which leads back here and past this branch.
    yield* send(requestApiCall('serverConnectivity', { ignoreLoadingFeedback: true }, SERVER_CONNECTIVITY))
    return
  }
  // Network off and on again, with the server on throughout: `wasConnected` is false at the second
  // change, so it's news. A `serverOn` while both were on leaves it true, and nothing is said.
  const isNews = !(yield* isOnSettingsPage()) && !(yield* read(wasConnected)) && (yield* read(isNetworkOn))
  if (isNews) {
    yield* send(
      requestNotification({ spec: NOTIFICATION_SPEC_CONNECTIVITY_RESTORED }, NOTIFICATION_TYPE_POSITIVE),
    )
  }
}

/** Of the handlers the first one that applies decides what a failure means. */
export const createConnectivityRoutine = (handlers: readonly ErrorHandler[]) =>
  [
    every(API_CALL_REQUESTED, request => runApiCall(handlers, request)),
    latest([NETWORK_OFF, SERVER_OFF], onConnectionLost),
    latest([NETWORK_ON, SERVER_ON], onConnectionBack),
  ] satisfies Routine
