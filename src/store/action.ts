declare const carries: unique symbol

/** Plain text that knows, for the compiler, what the actions of its type carry. */
export type ActionType<Payload = undefined> = string & { readonly [carries]?: Payload }

export type PayloadOf<Type> = Type extends ActionType<infer Payload> ? Payload : never

export interface Action<Payload = unknown> {
  readonly type: string
  readonly payload: Payload
  /** When it was dispatched, in ms since 1970: set by the store, so that reducers need no clock. */
  readonly at?: number
}

/** Any type, whatever its actions carry. */
// biome-ignore lint/suspicious/noExplicitAny: a bound that every ActionType<P> fits
export type AnyActionType = ActionType<any>

export type ActionOf<Type> = Action<PayloadOf<Type>>

/** One type, or a list of them that are handled alike. */
export type OneOrMore = AnyActionType | readonly AnyActionType[]
export type TypeIn<Types extends OneOrMore> = Types extends readonly (infer Type)[] ? Type : Types

type Creator<Args extends unknown[], Payload> = (...args: Args) => Action<Payload>

/**
 * The function that makes the actions of a type. Without `prepare` it takes the payload itself, or nothing
 * when the type carries nothing.
 */
export function action<Payload>(
  type: ActionType<Payload>,
): Creator<undefined extends Payload ? [payload?: Payload] : [payload: Payload], Payload>
export function action<Payload, Args extends unknown[]>(
  type: ActionType<Payload>,
  prepare: (...args: Args) => NoInfer<Payload>,
): Creator<Args, Payload>
export function action(type: string, prepare: (...args: unknown[]) => unknown = payload => payload) {
  return (...args: unknown[]): Action => ({ type, payload: prepare(...args) })
}

/** Tells whether an action is of one of the types, and what it then carries. */
export const is = <Types extends readonly AnyActionType[]>(
  candidate: Action | undefined,
  ...types: Types
): candidate is ActionOf<Types[number]> =>
  candidate !== undefined && types.some(type => type === candidate.type)
