import type { KeyValueStorage } from '../../storage'
import type { PushMessage } from './controls'

/** Where the phone listens: it stays registered, whatever happens to the app. */
const ADDRESS = 'pushAddress'

/** Tells a phone what the simulated server has for it, as long as that server is there. */
export function createPushService(
  fetch: typeof globalThis.fetch,
  storage: KeyValueStorage,
  onPush: (message: PushMessage) => void,
) {
  let line = new AbortController()
  let last = 0
  let address: string | undefined

  async function listen() {
    line.abort()
    if (!address) return
    line = new AbortController()
    const { ok, body } = await fetch(`${address}?after=${last}`, { signal: line.signal })
    if (!ok || !body) return
    const reader = body.pipeThrough(new TextDecoderStream()).getReader()
    let text = ''
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      const events = (text + part.value).split('\n\n')
      text = events.pop() ?? ''
      for (const event of events) {
        const message: PushMessage = JSON.parse(event.replace(/^data: /, ''))
        last = message.sequence ?? last
        onPush(message)
      }
    }
  }

  /** Where there is no simulated server, nobody has anything to tell. */
  const call = () => {
    listen().catch(() => {})
  }
  storage.read(ADDRESS).then(known => {
    if (address || typeof known !== 'string') return
    address = known
    call()
  })
  return {
    register(server: string, pushKey: string) {
      address = `${new URL(server).origin}/simulator/pushes/${encodeURIComponent(pushKey)}`
      storage.write(new Map([[ADDRESS, address]]))
      call()
    },
    /** Goes on where the line broke off. */
    call,
    hangUp: () => line.abort(),
  }
}
