import type { Task } from 'redux-saga'
import {
  all,
  call,
  cancelled,
  delay,
  fork,
  getContext,
  join,
  put,
  race,
  select,
  take,
} from 'typed-redux-saga'
import type { Action, ActionOf, ActionType, AnyActionType } from './action'
import type { AnySendable } from './sendable'

// The steps of a handler. Always wait for them with `yield*`.
export { all, call, cancelled, fork, join, race }

/** Sends actions, in order. They go out once the action in hand has reached every routine. */
export function* send(...sendables: readonly AnySendable[]) {
  for (const sendable of sendables) {
    // The library marks what it's given, and what comes from the state may be frozen.
    const own =
      typeof sendable === 'function' ? sendable : Array.isArray(sendable) ? [...sendable] : { ...sendable }
    yield* put(own as Action)
  }
}

/** Waits for the next action of one of the types. */
export function* next<Types extends readonly AnyActionType[]>(...types: Types) {
  return (yield* take(types as unknown as string[])) as ActionOf<Types[number]>
}

/**
 * Sends a request and waits for the first action of one of the types. It listens before it sends, because many
 * answers come at once.
 */
export function* ask<Types extends readonly AnyActionType[]>(request: AnySendable, ...types: Types) {
  const answer: Task = yield* fork(next, ...types)
  yield* send(request)
  return (yield* join(answer)) as ActionOf<Types[number]>
}

export function* read<State, Args extends unknown[], Value>(
  selector: (state: State, ...args: Args) => Value,
  ...args: Args
) {
  return (yield* select(selector as (state: unknown, ...args: Args) => Value, ...args)) as Value
}

export function* wait(ms: number) {
  yield* delay(ms)
}

/** A service that the store was created with. */
export function* service<Services extends object, Name extends keyof Services & string>(name: Name) {
  return (yield* getContext(name)) as Services[Name]
}

const ANY_ACTION = '*' as ActionType<unknown>

/** Waits until something is so, however that comes about: also when the driver logs out or goes elsewhere. */
export function* until<State>(isSo: (state: State) => boolean) {
  while (!(yield* read(isSo))) yield* next(ANY_ACTION)
}
