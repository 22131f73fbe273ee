/*
 * Answers the app's calls to the phone's services with what a browser can do, with kept state, or
 * with nothing at all. Calls that open another app go through `apps.open`, whose chosen way back
 * picks the function that ends the call. `now` is shared with the controls, which change it
 * between calls, so handlers read it at each call and change its arrays in place. Whatever must
 * outlive a reload, such as the phone's id, the server's address, pictures and a lost picture,
 * goes through `storage`.
 */
import { createId } from '../../../util/id'
import type { KeyValueStorage } from '../../storage'
import {
  LAUNCHER_FAILURE_CODE,
  LAUNCHER_SUCCESS_CODE,
  type LauncherResult,
  type PhoneCallArgs,
  type Position,
  PREFERENCES_MANAGER_STORE_SERVER,
  type Push,
  VL_PRINTER_NOT_INSTALLED_ERROR_CODE,
} from '../calls'
import { Cancelled, each, type PhoneHandlers } from '../handlers'
import type { IntegrationMessage } from '../integration'
import { toScannedCode } from '../parse'
import { readInTime, readWebPosition } from '../position'
import { shrinkPicture } from '../shrinkPicture'
import type { PrintedDocument } from './controls'
import type { createNotices } from './notices'
import type { createOpenedApps } from './openedApps'
import { choosePicture, createPictures, drawPicture } from './pictures'
import type { createPushService } from './pushService'

/** What is so at the moment, as the controls have it. */
export interface Circumstances {
  place?: Position
  isGpsOn: boolean
  readonly pushes: Push[]
  readonly messages: IntegrationMessage[]
  readonly printed: PrintedDocument[]
}

interface Settings {
  readonly storage: KeyValueStorage
  readonly version: string
  readonly now: Circumstances
  readonly nextPush: () => Promise<Push>
  readonly apps: ReturnType<typeof createOpenedApps>
  readonly notices: ReturnType<typeof createNotices>
  readonly pushService: ReturnType<typeof createPushService>
}

const PHONE_ID = 'phoneId'
const LOST_PICTURE = 'phoneLostPicture'
/** Where the phone keeps the address of the app's server. */
export const SERVER = 'phoneServer'

/** Functions of which the phone keeps no more than that they were called. */
const onlyRecord = <Name extends string>(...names: readonly Name[]) => each(names, () => () => {})

/** What the printer app was handed: the data of a document, as JSON text. */
const toDocument = ({ extras: [extra] }: PhoneCallArgs<'plugins.launcher', 'launch'>): PrintedDocument => {
  // Without an extra, `Object(undefined)` is an empty object, so it is `JSON.parse` that throws,
  // for want of a value.
  const { name, value } = Object(extra) as { name: string; value: string }
  return { name, data: JSON.parse(value) }
}

/**
 * A failed print is also a normal result; only the code tells the two apart.
 */
const endLaunch = (code: number, message: string): LauncherResult => ({
  isActivityDone: true,
  extras: { code, message },
})

/**
 * Gives a function, so that it can stand in a table of ways back and throw only when that way is
 * taken.
 */
const fail = (message: string) => () => {
  throw new Error(message)
}

export function createSimulatedHandlers(settings: Settings): PhoneHandlers {
  const { storage, version, now, nextPush, apps, notices, pushService } = settings
  const pictures = createPictures(storage)

  // The id is made at the first need and kept, so the device info and the push key name the same
  // phone after a restart.
  async function getPhoneId() {
    const known = await storage.read(PHONE_ID)
    if (typeof known === 'string') return known
    const id = createId()
    await storage.write(new Map([[PHONE_ID, id]]))
    return id
  }

  const readPosition = (args: PhoneCallArgs<'GPSManager', 'getLastKnownPosition'>) =>
    readInTime(args, async () => {
      // This comes before the place, so a place that was set doesn't help while the location is
      // off.
      if (!now.isGpsOn) throw new Error('The location is switched off')
      // The place is spread last, so its own fields win: a bare latitude 1 and longitude 2 get
      // accuracy 10 and the time of now. Without a place the browser is asked instead.
      if (now.place) return { provider: 'PASSIVE', accuracy: 10, timestamp: Date.now(), ...now.place }
      const { coords, timestamp } = await readWebPosition(globalThis.navigator?.geolocation)
      const { latitude, longitude, accuracy } = coords
      return { provider: 'PASSIVE', latitude, longitude, accuracy, timestamp }
    })

  return {
    DatabaseMiddlewareManager: {
      ...onlyRecord(
        'login',
        'logout',
        'cleanAndTransferDriver',
        'cleanAndTransferEquipment',
        'cleanAndTransferConfiguration',
        'cleanAndTransferMobileDevice',
        'cleanAndTransferRoute',
        'cleanAndTransferETAStops',
        'updateQueueSize',
        'cleanCoordinates',
        'cleanAll',
      ),
      cleanAndTransferResources: notices.setTexts,
      getCoordinatesQueueSize: () => 0,
    },
    VlFenrowDeviceStatistic: onlyRecord(
      'registerNumberVersionAndAppStart',
      'startPeriodicLog',
      'startQueueLog',
    ),
    barcodeScanner: {
      scan: ({ prompt }) => {
        // A cancelled prompt, an empty text and a browser without prompts all count as cancelled.
        const text = globalThis.prompt?.(prompt)
        if (!text) throw new Cancelled()
        return toScannedCode(text)
      },
    },
    'plugins.launcher': {
      launch: args =>
        apps.open('printer', args, {
          // The order of these entries matters: the first is the way back when none is planned,
          // nobody plays the phone and no usual way is given.
          Printed: () => {
            // This is the one way that adds to the printed documents; a document that can't be
            // parsed makes the call fail before anything is added.
            now.printed.push(toDocument(args))
            return endLaunch(LAUNCHER_SUCCESS_CODE, 'ok')
          },
          Failed: () => endLaunch(LAUNCHER_FAILURE_CODE, 'driver.printer.noConnection'),
          'Not installed': () => VL_PRINTER_NOT_INSTALLED_ERROR_CODE,
          'No answer': () => new Promise<never>(() => {}),
        }),
    },
    email: {
      open: args =>
        apps.open('mail', args, { Sent: () => {}, 'No mail here': fail('This phone sends no mail') }),
    },
    GPSManager: {
      ...onlyRecord('start', 'stop'),
      getLastKnownPosition: readPosition,
      getAccuratePosition: readPosition,
    },
    vibration: {
      vibrate: ({ timer }) => {
        globalThis.navigator?.vibrate?.([...timer])
      },
    },
    WazeNavigator: onlyRecord('navigateByPosition'),
    plugins: { IMEI: () => '35209900176' },
    device: {
      getInfo: async () => ({ uuid: await getPhoneId(), version, platform: 'ANDROID', model: 'WEB' }),
    },
    NetworkInterface: { getIpAddress: () => '10.1.1.1' },
    PreferencesManager: {
      store: async ([key, value]) => {
        // Other preferences are dropped. The address has to be here before `register` is called,
        // which reads it from storage.
        if (key === PREFERENCES_MANAGER_STORE_SERVER) await storage.write(new Map([[SERVER, value]]))
      },
    },
    PushNotificationManager: {
      // The key comes from the phone's id, so it stays the same over restarts. Without a stored
      // server the app still gets its key, but nothing starts to listen.
      register: async () => {
        const pushKey = `push-${await getPhoneId()}`
        const server = await storage.read(SERVER)
        if (typeof server === 'string') pushService.register(server, pushKey)
        return pushKey
      },
      // A copy, so that a list the app already holds doesn't change with later pushes.
      queryAllPushes: () => [...now.pushes],
      deleteAllPushes: () => {
        // Emptied in place, because the code that receives pushes adds to this same array.
        now.pushes.length = 0
      },
      onMessageReceived: nextPush,
    },
    LocalNotification: {
      // The value is text, such as '5', and is taken as minutes; the type that comes with it isn't
      // looked at.
      schedule: ({ id, text, value }) => notices.schedule(id, text, Number(value)),
      scheduleNow: ({ text }) => notices.show(text),
      remove: ({ id }) => notices.remove(id),
    },
    camera: {
      getPicture: args =>
        apps.open('camera', args, {
          'Take a picture': () => pictures.store(drawPicture()),
          'Choose a file': async () => pictures.store(await choosePicture()),
          'Go back': () => {
            throw new Cancelled()
          },
          Broken: fail('Failed to get camera data'),
          'App ended': async () => {
            // The picture and the note of its address must both be stored before the page reloads,
            // because only storage is left for `getLostPicture` afterwards.
            await storage.write(new Map([[LOST_PICTURE, await pictures.store(drawPicture())]]))
            globalThis.location?.reload()
            // The app is meant to be gone by now, so this call gets no answer, also where there is
            // no page to reload.
            return new Promise<never>(() => {})
          },
        }),
      getLostPicture: async () => {
        const picture = await storage.read(LOST_PICTURE)
        // With nothing lost the call stays open, instead of ending with an empty picture.
        if (typeof picture !== 'string') return new Promise<never>(() => {})
        // Forgotten before it is handed over, so that the next start doesn't get the same picture
        // again. Only the note goes; the picture stays under its address.
        await storage.write(new Map([[LOST_PICTURE, undefined]]))
        return picture
      },
    },
    ImageResizer: {
      // The result gets an address of its own, and the larger picture stays until the app deletes
      // it.
      resize: async ({ options }) => {
        const picture = await pictures.read(options.uri)
        // Tests run without a page, and their pictures are small.
        if (!globalThis.Image) return pictures.store(picture)
        return pictures.store((await shrinkPicture(picture, options)).toDataURL('image/jpeg'))
      },
    },
    'filesystem.read': { resolveLocalFileSystemURL: ({ filePath }) => pictures.read(filePath) },
    'filesystem.delete': { resolveLocalFileSystemURL: ({ paths }) => pictures.remove(paths) },
    clipboard: { copy: text => globalThis.navigator?.clipboard?.writeText(text) },
    UpdaterManager: onlyRecord('dispatchUpdaterEvent'),
    VlIntegration: {
      ...onlyRecord(
        'postStartRoute',
        'postLoadRoute',
        'postDepartOrigin',
        'postArriveDestination',
        'postCompleteRoute',
        'postArriveStop',
        'postStartServiceStop',
        'postDepartStop',
        'postReturnDelivery',
        'postCancelStop',
        'postChatConfig',
        'postChatOpen',
        'postLogout',
      ),
      // Takes the oldest message out, one for each call, and gives undefined when none is left.
      fetchCallsFromThirdParty: () => now.messages.shift(),
    },
  }
}
