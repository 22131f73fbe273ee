/** The web page in which the app runs. */
export interface Page {
  /** Starts the page anew after a crash, at most once a minute: tells whether it does. */
  reloadAfterCrash(): boolean
  /** Cancels the dialog on top, if it lets itself be cancelled. Tells whether there is one. */
  cancelDialog(): boolean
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
  cancelDialog() {
    const dialog = [...document.querySelectorAll('[role="dialog"]')].at(-1)
    // What the escape key does on a keyboard, the back button does on a phone.
    dialog?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }))
    return dialog !== undefined
  },
}
