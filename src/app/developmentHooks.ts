import type { AppStore } from './createStore'
import { cleanPlainCopy } from './reports/dump'

/**
 * For whoever has the console of a development build open:
 * `dispatchEvent(Object.assign(new Event('dispatch'), { actionType: 'ui/OPENED_SIDE_MENU' }))` sends an action,
 * `dispatchEvent(Object.assign(new Event('printState'), { branch: 'ui.navigationStack' }))` writes a part of the state.
 */
export function addDevelopmentHooks(store: AppStore): void {
  addEventListener('dispatch', event => {
    const {
      actionType: type,
      payload,
      meta,
    } = event as Event & { actionType: string; payload?: unknown; meta?: unknown }
    store.dispatch({ type, payload, meta } as never)
  })
  addEventListener('printState', event => {
    const { branch = '' } = event as Event & { branch?: string }
    const value = branch
      .split('.')
      .filter(Boolean)
      .reduce<unknown>(
        (inner, key) => (inner as Record<string, unknown> | undefined)?.[key],
        store.getState(),
      )
    console.log(JSON.stringify(cleanPlainCopy(value), null, 2))
  })
}
