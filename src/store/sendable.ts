import type { Action } from './action'
import type { Moment, RootState } from './state'

/**
 * What can be sent to the store: an action, several in order, or a function that makes them from the state and
 * the time of the tap.
 */
export type Sendable<State = RootState> =
  Action | readonly Sendable<State>[] | ((moment: Moment<State>) => Sendable<State> | undefined)

// biome-ignore lint/suspicious/noExplicitAny: the machinery doesn't know the state of the app that uses it
export type AnySendable = Sendable<any>

export function sendAll<State>(
  sendable: Sendable<State> | undefined,
  moment: () => Moment<State>,
  send: (action: Action) => unknown,
): void {
  if (typeof sendable === 'function') sendAll(sendable(moment()), moment, send)
  else if (isList(sendable)) for (const each of sendable) sendAll(each, moment, send)
  else if (sendable) send(sendable)
}

const isList = <State>(sendable: Sendable<State> | undefined): sendable is readonly Sendable<State>[] =>
  Array.isArray(sendable)
