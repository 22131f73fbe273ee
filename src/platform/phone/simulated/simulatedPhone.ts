/*
 * Builds a whole phone out of the handlers, the opened apps, the notices and the push service, and
 * gives the app its side and a tester the controls. A call is recorded first, then ended by a
 * queued answer if there is one, and otherwise performed by the handlers. Both sides share the
 * same state: controls change it and emit events, and the handlers find it changed at the next
 * call. Subscribers are told after calls and notices and when apps open or close.
 */
import { isRecord } from '../../../util/record'
import type { KeyValueStorage } from '../../storage'
import { createEvents, createPushWaiter } from '../events'
import { createCall } from '../handlers'
import { toScannedCode } from '../parse'
import type { CallResult, Phone } from '../phone'
import type { PhoneControls, PushMessage, RecordedCall } from './controls'
import { createNotices } from './notices'
import { createOpenedApps, type UsualWaysBack } from './openedApps'
import { createPictures } from './pictures'
import { createPushService } from './pushService'
import { type Circumstances, createSimulatedHandlers, SERVER } from './simulatedHandlers'

export interface SimulatedPhone extends Phone {
  readonly controls: PhoneControls
  /** The network as this phone has it. */
  readonly fetch: typeof fetch
}

interface Settings {
  /** Keeps the pictures, the texts of notices, and who this phone is. */
  readonly storage: KeyValueStorage
  /** Of the app. */
  readonly version: string
  readonly fetch?: typeof fetch
  readonly waysBack?: UsualWaysBack
}

/**
 * The 501st call pushes the first one out, so a long session doesn't fill the memory.
 */
const KEPT_CALLS = 500

/** At the gate of the simulated day's warehouse. */
const FIRST_PLACE = { latitude: -34.8735, longitude: -56.1042 }

/** A phone for browsers and tests: it does what a browser can do, and what its controls say. */
export function createSimulatedPhone({
  storage,
  version,
  fetch = globalThis.fetch,
  waysBack = {},
}: Settings): SimulatedPhone {
  const events = createEvents()
  const now: Circumstances = {
    place: FIRST_PLACE,
    isGpsOn: true,
    pushes: [],
    messages: [],
    printed: [],
  }
  const calls: RecordedCall[] = []
  // Queues by service and function, such as `camera.getPicture`; each answer serves one call.
  const answers = new Map<string, CallResult<never>[]>()
  const opened: string[] = []
  const shownNotices: string[] = []
  const listeners = new Set<() => void>()
  let isOnline = true
  let losesPushes = false

  const onChange = () => {
    for (const listener of listeners) listener()
  }
  const phoneFetch: typeof fetch = async (...request) => {
    // Looked at when a request starts. One that is already running goes on, which is why the push
    // line is hung up by an event of its own.
    if (!isOnline) throw new TypeError('The phone is offline')
    return fetch(...request)
  }
  const receivePush = (message: PushMessage) => {
    const push = { message: encodePush(message) }
    // Kept before the event goes out, so that a listener which asks for all pushes finds this one
    // among them.
    now.pushes.push(push)
    events.emit('push', push)
  }
  const apps = createOpenedApps(events, onChange, waysBack)
  const notices = createNotices(storage, shownNotices, onChange)
  // A lost push is dropped only here, after the service has noted its sequence, so it isn't asked
  // for again later. Pushes from the controls don't pass this way and always arrive.
  const pushService = createPushService(phoneFetch, storage, message => losesPushes || receivePush(message))
  // The line is cut and taken up again by events alone. Coming back from another app emits
  // `resume`, so that also starts a fresh request after the last sequence seen.
  events.on('offline', pushService.hangUp)
  events.on('online', pushService.call)
  events.on('resume', pushService.call)

  const nextPush = createPushWaiter(events)
  const perform = createCall(
    createSimulatedHandlers({ storage, version, now, nextPush, apps, notices, pushService }),
  )
  const call: Phone['call'] = async (service, functionName, args) => {
    // The record gets a copy without the password, while `perform` below still gets the arguments
    // whole.
    calls.push({ service, functionName, args: withoutPassword(args) })
    if (calls.length > KEPT_CALLS) calls.shift()
    onChange()
    // With a queued answer the handler doesn't run, so nothing it would store or open happens.
    return answers.get(`${service}.${functionName}`)?.shift() ?? perform(service, functionName, args)
  }

  const answerNext: PhoneControls['answerNext'] = (service, functionName, result) => {
    const key = `${service}.${functionName}`
    answers.set(key, [...(answers.get(key) ?? []), result as CallResult<never>])
  }

  const controls: PhoneControls = {
    setPosition: place => {
      now.place = place
    },
    setOnline: next => {
      // Set before the event, because the listener for `online` fetches through `phoneFetch`,
      // which refuses while this is false.
      isOnline = next
      events.emit(next ? 'online' : 'offline')
    },
    setGps: next => {
      now.isGpsOn = next
      events.emit(next ? 'gpsOn' : 'gpsOff')
    },
    pause: () => events.emit('pause'),
    resume: () => events.emit('resume'),
    pressBack: () => events.emit('back'),
    setNextScan: text =>
      answerNext('barcodeScanner', 'scan', { status: 'succeeded', data: toScannedCode(text) }),
    // Has to be awaited before the app asks for a picture: the answer is queued only after the
    // picture is stored. The address works in the handlers too, as they read the same storage.
    setNextPicture: async picture => {
      const data = await createPictures(storage).store(picture)
      answerNext('camera', 'getPicture', { status: 'succeeded', data })
    },
    answerNext,
    failNext: (service, functionName) =>
      answerNext(service, functionName, { status: 'failed', error: { message: 'Failed on demand' } }),
    comeBack: apps.plan,
    play: apps.play,
    openedApps: apps.waiting,
    printed: now.printed,
    push: receivePush,
    losePushes: areLost => {
      losesPushes = areLost
    },
    leaveMessage: message => {
      now.messages.push(message)
    },
    fetchMessages: async () => {
      // Needs a server's address that the app has stored; without one the URL can't be parsed and
      // this rejects.
      const { origin } = new URL(String(await storage.read(SERVER)))
      return (await phoneFetch(`${origin}/simulator/messages`)).json()
    },
    calls,
    notices: shownNotices,
    // A getter, because the list is built anew from the timers at each reading, unlike the arrays
    // around it, which stay the same objects and grow.
    get scheduledNotices() {
      return notices.getScheduled()
    },
    opened,
    subscribe: listener => {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
  }

  // The computer's own network comes and goes too.
  for (const event of ['online', 'offline'] as const) {
    // While the controls hold the phone offline, the computer's network must not wake it.
    globalThis.addEventListener?.(event, () => isOnline && events.emit(event))
  }

  return {
    controls,
    ready: Promise.resolve(),
    on: events.on,
    call,
    // Both the controls and the browser have a say. Only a clear false from the browser counts, so
    // Node, which may not know, is online.
    isOnline: () => isOnline && globalThis.navigator?.onLine !== false,
    isLocationAvailable: async () => now.isGpsOn,
    open: address => {
      opened.push(address)
      globalThis.open?.(address, '_self')
    },
    hideKeyboard: () => {
      const focused = globalThis.document?.activeElement as HTMLElement | null | undefined
      focused?.blur()
    },
    hideSplashScreen: () => {},
    fetch: phoneFetch,
  }
}

/** JSON in base64, one character for each byte. */
const encodePush = (message: PushMessage) =>
  btoa(String.fromCharCode(...new TextEncoder().encode(JSON.stringify(message))))

const withoutPassword = (args: unknown): unknown => {
  if (!isRecord(args)) return args
  const { password: _, ...rest } = args
  return rest
}
