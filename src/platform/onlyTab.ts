/**
 * Waits until no other tab runs the app, and keeps others waiting from then on: two would write over each other's
 * stored work. Where the browser has no locks, as on a page without https, nobody waits.
 */
export const becomeOnlyTab = (): Promise<void> =>
  new Promise(resolve => {
    const keep = () => {
      resolve()
      return new Promise(() => {})
    }
    if (navigator.locks) navigator.locks.request('vl-fenrow', keep).catch(() => resolve())
    else resolve()
  })
