/** The web page in which the app runs. */
export interface Page {
  /** Starts the page anew after a crash, at most once a minute: tells whether it does. */
  reloadAfterCrash(): boolean
}

const LAST_CRASH = 'lastCrash'
const SHORTEST_INTERVAL_MS = 60_000

export const browserPage: Page = {
  reloadAfterCrash() {
    const last = Number(sessionStorage.getItem(LAST_CRASH) ?? 0)
    if (Date.now() - last < SHORTEST_INTERVAL_MS) return false
    sessionStorage.setItem(LAST_CRASH, String(Date.now()))
    location.reload()
    return true
  },
}
