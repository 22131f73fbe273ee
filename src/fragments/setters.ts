import { type Action, type ActionType, action } from '../store/action'
import { type Case, on } from '../store/reducer'

interface Setter<State> {
  readonly type: string
  readonly sets: (keyof State & string) | Partial<State>
}

type CarryingSetter<State, Value> = Setter<State> & {
  readonly type: ActionType<Value>
  (value: Value): Action<Value>
}
type ConstantSetter<State> = Setter<State> & { readonly type: ActionType; (): Action<undefined> }

/**
 * Creators of actions that do nothing but set fields of a module's state. Such an action sets one field to what it
 * carries, or some fields always to the same values:
 *
 *     const sets = createSetters<UiState>('ui')
 *     export const setStopListTab = sets('SET_STOP_LIST_TAB', 'stopListTab')
 *     export const openGroupByDialog = sets('OPENED_GROUP_BY_DIALOG', { isGroupByDialogOpen: true })
 */
export function createSetters<State extends object>(moduleName: string) {
  function setter<Key extends keyof State & string>(
    name: string,
    field: Key,
  ): CarryingSetter<State, State[Key]>
  function setter(name: string, fields: Partial<State>): ConstantSetter<State>
  function setter(name: string, sets: (keyof State & string) | Partial<State>) {
    const type = `${moduleName}/${name}`
    return Object.assign(action<unknown>(type), { type, sets })
  }
  return setter
}

/** What the setters do, for the reducer of their module. It takes the whole file that holds them. */
export const setterCases = <State extends object>(
  setters: Readonly<Record<string, Setter<State>>>,
): Case<State>[] =>
  Object.values(setters).map(({ type, sets }) =>
    on(type, (draft, payload) => {
      Object.assign(draft, typeof sets === 'string' ? { [sets]: payload } : sets)
    }),
  )
