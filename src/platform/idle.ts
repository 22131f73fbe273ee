/** Runs work that may wait until the page has nothing else to do, but no longer than a second. */
export function runWhenIdle(work: () => void): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout: 1000 })
  else setTimeout(work, 1)
}
