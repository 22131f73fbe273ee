import type { ActionType } from '../store/action'
import { toUpperSnakeCase } from '../util/text'

/**
 * The texts of a fragment's action types. A fragment is a small state that many lists or dialogs have alike, each
 * under its own name in the module that holds it. Without a name it's the module's own.
 */
export function createFragmentTypes(moduleName: string, fragmentName: string) {
  const fragment = fragmentName && `${toUpperSnakeCase(fragmentName)}_`
  return {
    typeOf: <Payload = undefined>(name: string): ActionType<Payload> => `${moduleName}/${fragment}${name}`,
    RESET_REDUCER_STATE:
      `${moduleName}/RESET_${toUpperSnakeCase(moduleName)}_${fragment}REDUCER_STATE` as ActionType,
  }
}
