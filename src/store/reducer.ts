import { type Draft, produce } from 'immer'
import type { Action, ActionOf, OneOrMore, PayloadOf, TypeIn } from './action'

type Step<State> = (state: State, action: Action) => State

/** What happens to a state on some action types. */
export interface Case<State> {
  readonly types: readonly string[]
  readonly step: Step<State>
}

export interface Reducer<State> {
  (state: State | undefined, action: Action): State
  readonly initialState: State
  readonly cases: readonly Case<State>[]
}

/** Changes the draft of a small state, or returns the state that takes its place. */
export function on<State, const Types extends OneOrMore>(
  types: Types,
  change: (
    draft: Draft<State>,
    payload: PayloadOf<TypeIn<Types>>,
    action: ActionOf<TypeIn<Types>>,
  ) => State | undefined | void,
): Case<State> {
  return {
    types: asList(types),
    step: (state, action) =>
      produce(
        state,
        draft =>
          change(draft, action.payload as PayloadOf<TypeIn<Types>>, action as ActionOf<TypeIn<Types>>) as
            | Draft<State>
            | undefined,
      ),
  }
}

/** Computes the next state from the state itself, without a draft: for big tables, where drafts are slow. */
export function replaceOn<State, const Types extends OneOrMore>(
  types: Types,
  next: (state: State, payload: PayloadOf<TypeIn<Types>>, action: ActionOf<TypeIn<Types>>) => State,
): Case<State> {
  return {
    types: asList(types),
    step: (state, action) =>
      next(state, action.payload as PayloadOf<TypeIn<Types>>, action as ActionOf<TypeIn<Types>>),
  }
}

/** The cases of a smaller state that lies under one key of a bigger one. */
export function within<State extends object, Key extends keyof State>(
  key: Key,
  reducer: Reducer<NonNullable<State[Key]>>,
): Case<State>[] {
  return reducer.cases.map(({ types, step }) => ({
    types,
    step: (state, action) => {
      const before = state[key] ?? reducer.initialState
      const after = step(before, action)
      return after === before ? state : { ...state, [key]: after }
    },
  }))
}

/** Cases that name the same type run one after the other, in the order given. */
export function createReducer<State>(
  initialState: State,
  ...cases: readonly (Case<NoInfer<State>> | readonly Case<NoInfer<State>>[])[]
): Reducer<State> {
  const all = cases.flat() as Case<State>[]
  const steps = new Map<string, Step<State>[]>()
  for (const { types, step } of all) {
    for (const type of types) steps.set(type, [...(steps.get(type) ?? []), step])
  }
  const reduce = (state: State = initialState, action: Action): State =>
    steps.get(action.type)?.reduce((before, step) => step(before, action), state) ?? state
  return Object.assign(reduce, { initialState, cases: all })
}

const asList = (types: string | readonly string[]): readonly string[] =>
  typeof types === 'string' ? [types] : types
