import type { NativeResourceMessage } from '../calls'

/** The phone's own notices: they come at their time, in the texts that the app has handed over. */
export function createNotices(shown: string[]) {
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  let texts: readonly NativeResourceMessage[] = []

  const remove = (id: string) => clearTimeout(timers.get(id))
  const show = (key: string) => {
    const text = texts.find(message => message.key === key)?.value ?? key
    shown.push(text)
    if (globalThis.Notification?.permission === 'granted') new Notification(text)
  }
  return {
    setTexts(next: readonly NativeResourceMessage[]) {
      texts = next
    },
    show,
    remove,
    schedule(id: string, key: string, minutes: number) {
      remove(id)
      const timer = setTimeout(() => show(key), minutes * 60_000)
      timers.set(id, timer)
    },
  }
}
