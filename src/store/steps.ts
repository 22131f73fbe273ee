import type { Task } from 'redux-saga'
import * as saga from 'redux-saga/effects'

// The runner's own steps, with the types of their answers: `yield` alone would give `any`.

// biome-ignore lint/suspicious/noExplicitAny: what a generator yields and is given is the runner's business
export type Flow<Result> = Generator<any, Result, any>
type ResultOf<Started> = Started extends Flow<infer Result> ? Result : Awaited<Started>
type ResultsOf<Flows> = { -readonly [Key in keyof Flows]: ResultOf<Flows[Key]> }
type Flows = readonly Flow<unknown>[] | Readonly<Record<string, Flow<unknown>>>
type TaskOf<Result> = Task & { readonly result: () => Result | undefined }

export function* call<Args extends unknown[], Started>(
  run: (...args: Args) => Started,
  ...args: Args
): Flow<ResultOf<Started>> {
  return yield saga.call(run, ...args)
}

export function* fork<Args extends unknown[], Started>(
  run: (...args: Args) => Started,
  ...args: Args
): Flow<TaskOf<ResultOf<Started>>> {
  return yield saga.fork(run, ...args)
}

export function* join<Result>(task: TaskOf<Result>): Flow<Result> {
  return yield saga.join(task)
}

export function* all<const Steps extends Flows>(steps: Steps): Flow<ResultsOf<Steps>> {
  return yield saga.all(steps as Flow<unknown>[])
}

/** Ends the others once one is done. */
export function* race<const Steps extends Flows>(steps: Steps): Flow<Partial<ResultsOf<Steps>>> {
  return yield saga.race(steps as Flow<unknown>[])
}

export function* cancelled(): Flow<boolean> {
  return yield saga.cancelled()
}
