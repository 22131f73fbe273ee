type Fields = Readonly<Record<string, string | boolean | null>>

/** Tells the maker how the app is used. All of it is harmless before `initialize`, and nobody waits for it. */
export interface Analytics {
  initialize(propertyId: string, settings: { readonly userId: string; readonly testMode: boolean }): void
  /** They go with everything that's sent from now on. */
  set(fields: Fields): void
  pageView(page: string): void
  event(event: { readonly category: string; readonly action: string }): void
}

/** Without an address, and in test mode, nothing leaves the phone. */
export function createAnalytics(url: string, fetch: typeof globalThis.fetch): Analytics {
  let tracker: object | undefined
  let fields: Fields = {}
  const send = (hit: object) => {
    if (!tracker || !url) return
    const body = JSON.stringify({ ...tracker, ...fields, ...hit })
    fetch(url, { method: 'POST', body, credentials: 'omit', keepalive: true }).catch(() => {})
  }
  return {
    initialize(propertyId, { userId, testMode }) {
      tracker = testMode ? undefined : { propertyId, userId }
    },
    set(more) {
      fields = { ...fields, ...more }
    },
    pageView: page => send({ type: 'pageview', page }),
    event: event => send({ type: 'event', ...event }),
  }
}
