import { delay, getContext, put, select, take } from 'redux-saga/effects'
import type { Action, ActionOf, ActionType, AnyActionType } from './action'
import type { AnySendable } from './sendable'
import { all, call, cancelled, type Flow, fork, join, race } from './steps'

// The steps of a handler. Always wait for them with `yield*`.
export { all, call, cancelled, fork, join, race }

/** Sends actions, in order. They go out once the action in hand has reached every routine. */
export function* send(...sendables: readonly AnySendable[]): Flow<void> {
  for (const sendable of sendables) {
    // The library marks what it's given, and what comes from the state may be frozen.
    const own =
      typeof sendable === 'function' ? sendable : Array.isArray(sendable) ? [...sendable] : { ...sendable }
    yield put(own as Action)
  }
}

/** Waits for the next action of one of the types. */
export function* next<Types extends readonly AnyActionType[]>(
  ...types: Types
): Flow<ActionOf<Types[number]>> {
  return yield take(types as unknown as string[])
}

/**
 * Sends a request and waits for the first action of one of the types. It listens before it sends, because many
 * answers come at once.
 */
export function* ask<Types extends readonly AnyActionType[]>(
  request: AnySendable,
  ...types: Types
): Flow<ActionOf<Types[number]>> {
  const answer = yield* fork(next, ...types)
  yield* send(request)
  return yield* join(answer)
}

export function* read<State, Args extends unknown[], Value>(
  selector: (state: State, ...args: Args) => Value,
  ...args: Args
): Flow<Value> {
  return yield select(selector as (state: unknown, ...args: Args) => Value, ...args)
}

export function* wait(ms: number): Flow<void> {
  yield delay(ms)
}

/** A service that the store was created with. */
export function* service<Services extends object, Name extends keyof Services & string>(
  name: Name,
): Flow<Services[Name]> {
  return yield getContext(name)
}

const ANY_ACTION = '*' as ActionType<unknown>

/** Waits until something is so, however that comes about: also when the driver logs out or goes elsewhere. */
export function* until<State>(isSo: (state: State) => boolean) {
  while (!(yield* read(isSo))) yield* next(ANY_ACTION)
}

/**
 * Does what the state says is next, one thing at a time. `getNext` names it: as soon as it names another, or nothing,
 * the work in hand ends. What was cut off begins anew.
 */
export function* workOff<State, Name>(
  getNext: (state: State) => Name | undefined,
  work: (name: Name) => Flow<unknown>,
) {
  while (true) {
    yield* until((state: State) => getNext(state) !== undefined)
    const name = yield* read(getNext)
    if (name === undefined) continue
    yield* race({ isDone: work(name), isOff: until((state: State) => getNext(state) !== name) })
  }
}
