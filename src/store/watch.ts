import { buffers } from 'redux-saga'
import {
  actionChannel,
  debounce as debounceEffect,
  take,
  takeEvery,
  takeLatest,
  takeLeading,
  throttle as throttleEffect,
} from 'redux-saga/effects'
import type { Action, ActionOf, AnyActionType, OneOrMore, TypeIn } from './action'
import { all, call, cancelled, fork, send } from './effects'
import type { AnySendable } from './sendable'
import type { Flow } from './steps'

/** What a handler may simply return: what is to be sent. */
type Answer = AnySendable | undefined | void
type Handler<Event> = (event: Event) => Answer | Flow<Answer>

/** On these action types start this handler in this way. A routine is a list of them. */
type Watcher = () => Flow<unknown>
export type Routine = readonly (Watcher | Routine)[]

function* run<Event>(handle: Handler<Event>, event: Event): Flow<void> {
  const started = handle(event)
  const answer = isFlow(started) ? yield* started : started
  // A handler that was ended may still tidy up, and then gives the runner's own mark.
  if (answer && !(yield* cancelled())) yield* send(answer)
}

const isFlow = (value: unknown): value is Flow<Answer> =>
  typeof value === 'object' && value !== null && Symbol.iterator in value && 'next' in value

type Start = (types: string[], task: (action: Action) => Flow<void>) => Flow<unknown>

const watcher =
  (start: Start) =>
  <const Types extends OneOrMore>(types: Types, handle: Handler<ActionOf<TypeIn<Types>>>): Watcher =>
  () =>
    start([types].flat() as string[], action => run(handle, action as ActionOf<TypeIn<Types>>))

/** Handles every action, side by side. */
export const every = watcher(function* (types, task) {
  yield takeEvery(types, task)
})

/** A newer action ends the handling of the one before. */
export const latest = watcher(function* (types, task) {
  yield takeLatest(types, task)
})

/** While one action is being handled, others are passed over. */
export const leading = watcher(function* (types, task) {
  yield takeLeading(types, task)
})

/** One handling at a time; whatever comes meanwhile starts one more, for the latest action. */
export const oneByOne = watcher(function* (types, task) {
  const waiting = yield actionChannel(types, buffers.sliding<Action>(1))
  while (true) yield* call(task, yield take(waiting))
})

/** Handles the first action at once, then at most the latest one every `ms`. */
export const throttle = (ms: number) =>
  watcher(function* (types, task) {
    yield throttleEffect(ms, types, task)
  })

/** Handles an action once no newer one has come for `ms`. */
export const debounce = (ms: number) =>
  watcher(function* (types, task) {
    yield debounceEffect(ms, types, task)
  })

type Places = readonly OneOrMore[]
type EventsOf<Types extends Places> = {
  -readonly [Place in keyof Types]: ActionOf<TypeIn<Types[Place]>>
}

/**
 * Waits for one action of each place, in any order, handles the first of each together, and waits again. Types
 * in `restart` make it forget what it has so far.
 */
export const together = <const Types extends Places>(
  places: Types,
  handle: Handler<EventsOf<Types>>,
  { restart = [] }: { restart?: readonly AnyActionType[] } = {},
): Watcher =>
  function* () {
    const alternatives = places.map(place => [place].flat() as string[])
    const interesting = [...alternatives.flat(), ...restart] as string[]
    let events: (Action | undefined)[] = []
    while (true) {
      const event = (yield take(interesting)) as Action
      if (restart.includes(event.type)) events = []
      alternatives.forEach((types, place) => {
        if (types.includes(event.type)) events[place] ??= event
      })
      if (alternatives.every((_, place) => events[place])) {
        yield* fork(run<EventsOf<Types>>, handle, events as EventsOf<Types>)
        events = []
      }
    }
  }

/** Starts every watcher of a routine; an error in one of them ends them all. */
export function* startRoutine(routine: Routine): Flow<void> {
  yield* all(
    routine.map(member => (typeof member === 'function' ? call(member) : call(startRoutine, member))),
  )
}
