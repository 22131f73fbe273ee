/*
 * Looks up texts by key, shows notices at once or after some minutes, and holds a timer for each
 * one still to come. The texts are in memory and in storage, so a later instance on the same
 * storage finds them again; the timers are in memory alone and end with the page.
 */
import type { KeyValueStorage } from '../../storage'
import type { NativeResourceMessage } from '../calls'

const TEXTS = 'phoneTexts'

/** One that comes by itself when its time has come. */
export interface ScheduledNotice {
  readonly id: string
  readonly text: string
  /** In ms. */
  readonly at: number
}

/** The phone's own notices, in the texts that the app has handed over once for all. */
export function createNotices(storage: KeyValueStorage, shown: string[], onChange: () => void) {
  const scheduled = new Map<string, ScheduledNotice & { timer: ReturnType<typeof setTimeout> }>()
  let texts: readonly NativeResourceMessage[] = []
  storage.read(TEXTS).then(known => {
    // This read may end after `setTexts` was called, and the texts handed over then must win over
    // the stored ones.
    if (Array.isArray(known) && texts.length === 0) texts = known
  })

  const textOf = (key: string) => texts.find(message => message.key === key)?.value ?? key
  const remove = (id: string) => {
    clearTimeout(scheduled.get(id)?.timer)
    scheduled.delete(id)
  }
  const show = (key: string) => {
    const text = textOf(key)
    shown.push(text)
    onChange()
    if (globalThis.Notification?.permission === 'granted') new Notification(text)
  }
  return {
    setTexts(next: readonly NativeResourceMessage[]) {
      texts = next
      return storage.write(new Map([[TEXTS, next]]))
    },
    show,
    remove,
    schedule(id: string, key: string, minutes: number) {
      remove(id)
      const onTime = () => {
        remove(id)
        show(key)
      }
      const wait = minutes * 60_000
      // The text here is for the list; `onTime` looks it up again, so texts that came meanwhile
      // are shown. For 5 minutes the wait is 300000 ms.
      scheduled.set(id, { id, text: textOf(key), at: Date.now() + wait, timer: setTimeout(onTime, wait) })
    },
    getScheduled: (): readonly ScheduledNotice[] =>
      [...scheduled.values()].map(({ id, text, at }) => ({ id, text, at })),
  }
}
