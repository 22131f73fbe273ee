import { createId } from '../../../util/id'
import type { KeyValueStorage } from '../../storage'
import { LAUNCHER_SUCCESS_CODE, type PhoneCallArgs, type Position, type Push } from '../calls'
import { Cancelled, each, type PhoneHandlers } from '../handlers'
import type { IntegrationMessage } from '../integration'
import { toScannedCode } from '../parse'
import { readInTime, readWebPosition } from '../position'
import { createNotices } from './notices'
import { choosePicture, createPictures, makeThumbnail } from './pictures'

/** What is so at the moment, as the controls have it. */
export interface Circumstances {
  place?: Position
  isGpsOn: boolean
  coordinates: number
  readonly pushes: Push[]
  readonly messages: IntegrationMessage[]
  readonly notices: string[]
}

interface Settings {
  readonly storage: KeyValueStorage
  readonly version: string
  readonly now: Circumstances
  readonly nextPush: () => Promise<Push>
}

const PHONE_ID = 'phoneId'

/** Functions of which the phone keeps no more than that they were called. */
const onlyRecord = <Name extends string>(...names: readonly Name[]) => each(names, () => () => {})

export function createSimulatedHandlers({ storage, version, now, nextPush }: Settings): PhoneHandlers {
  const pictures = createPictures(storage)
  const notices = createNotices(now.notices)

  async function getPhoneId() {
    const known = await storage.read(PHONE_ID)
    if (typeof known === 'string') return known
    const id = createId()
    await storage.write(new Map([[PHONE_ID, id]]))
    return id
  }

  const readPosition = (args: PhoneCallArgs<'GPSManager', 'getLastKnownPosition'>) =>
    readInTime(args, async () => {
      if (!now.isGpsOn) throw new Error('The location is switched off')
      if (now.place) return { provider: 'PASSIVE', accuracy: 10, timestamp: Date.now(), ...now.place }
      const { coords, timestamp } = await readWebPosition(globalThis.navigator?.geolocation)
      const { latitude, longitude, accuracy } = coords
      return { provider: 'PASSIVE', latitude, longitude, accuracy, timestamp }
    })

  const forgetCoordinates = () => {
    now.coordinates = 0
  }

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
      ),
      cleanAndTransferResources: notices.setTexts,
      getCoordinatesQueueSize: () => now.coordinates,
      cleanCoordinates: forgetCoordinates,
      cleanAll: forgetCoordinates,
    },
    VlFenrowDeviceStatistic: onlyRecord(
      'registerNumberVersionAndAppStart',
      'startPeriodicLog',
      'startQueueLog',
      'getLogSavedOnUserPreferences',
      'addToQueue',
      'setDeviceLogInterval',
    ),
    barcodeScanner: {
      scan: ({ prompt }) => {
        const text = globalThis.prompt?.(prompt)
        if (!text) throw new Cancelled()
        return toScannedCode(text)
      },
    },
    'plugins.launcher': {
      launch: () => ({ isActivityDone: true, extras: { code: LAUNCHER_SUCCESS_CODE, message: 'ok' } }),
    },
    email: onlyRecord('open'),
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
    PreferencesManager: onlyRecord('store'),
    PushNotificationManager: {
      register: async () => `push-${await getPhoneId()}`,
      queryAllPushes: () => [...now.pushes],
      onMessageReceived: nextPush,
    },
    LocalNotification: {
      schedule: ({ id, text, value }) => notices.schedule(id, text, Number(value)),
      scheduleNow: ({ text }) => notices.show(text),
      remove: ({ id }) => notices.remove(id),
    },
    camera: { getPicture: async () => pictures.store(await choosePicture()) },
    ImageResizer: { resize: async ({ options }) => makeThumbnail(await pictures.read(options.uri), options) },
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
      fetchCallsFromThirdParty: () => now.messages.shift(),
    },
  }
}
