import { type Action, type ActionType, action } from '../store/action'

type Creator<Args extends unknown[], Payload> = (...args: Args) => Action<Payload>

/**
 * Makes the plain actions of a state: for each its type, and the creator of what it carries.
 *
 *     const define = createPlainActions('stop')
 *     export const [SWIPE_STOP, swipeStop] = define('SWIPE_STOP', (stopKey: string, index: number) => ({ stopKey, index }))
 */
export function createPlainActions(prefix: string) {
  function define(name: string): readonly [type: ActionType, creator: Creator<[], undefined>]
  function define<Args extends unknown[], Payload>(
    name: string,
    prepare: (...args: Args) => Payload,
  ): readonly [type: ActionType<Payload>, creator: Creator<Args, Payload>]
  function define(name: string, prepare: (...args: unknown[]) => unknown = () => undefined) {
    const type = `${prefix}/${name}`
    return [type, action<unknown, unknown[]>(type, prepare)] as const
  }
  return define
}
