import { createId } from '../../util/id'
import { isRecord } from '../../util/record'
import {
  type LauncherResult,
  type Push,
  type ThumbnailOptions,
  VL_PRINTER_NOT_INSTALLED_ERROR_CODE,
} from './calls'
import { Cancelled, each, type PhoneHandlers, reasonOf } from './handlers'
import { toDeviceInfo, toIntegrationMessage, toPosition, toScannedCode, toText } from './parse'
import { readInTime, readWebPosition } from './position'
import { createBridge, type ResumeEvent, type Shell } from './shell'
import { createFiles } from './shellFiles'
import { shrinkPicture } from './shrinkPicture'

const SCAN_OPTIONS = {
  preferFrontCamera: false,
  showFlipCameraButton: true,
  resultDisplayDuration: 0,
  formats: 'QR_CODE,DATA_MATRIX,UPC_E,UPC_A,EAN_8,EAN_13,CODE_128,CODE_39,ITF',
  disableAnimations: true,
  orientation: 'portrait',
}

/** A JPEG file from the camera, upright. */
const LOW_RES_FILE_PHOTO_ARGS = {
  quality: 80,
  destinationType: 1,
  sourceType: 1,
  encodingType: 0,
  mediaType: 0,
  correctOrientation: true,
}

const CAMERA_CANCELLED = /cancelled|No Image Selected/i
const FILE_URI_REGEX = /file:\/{3}./

const DEVICE_LOG_SERVICE = 'VlFenrowMobileDeviceLog'
const INTEGRATION_SERVICE = 'VLIntegrationManager'
const TEXT_PREFERENCE = 0
const CLEARS_DATA = true
/** iOS first asks the driver whether the app may send notices. */
const LONGEST_DECISION_MS = 10 * 60_000
/** What the GPS service is told with each accurate reading. */
const ACCURATE_POSITION_ARGS = [300]

/** How each service of the phone wants to be called. */
export function createShellHandlers(shell: Shell, nextPush: () => Promise<Push>): PhoneHandlers {
  const { find, ask, native } = createBridge(shell)
  const files = createFiles(shell)

  /** For what nobody waits for. */
  const tell = (service: string, action: string, args?: readonly unknown[]) => {
    native(service, action, args).catch(reason =>
      console.warn(`${service}.${action} failed: ${reasonOf(reason)}`),
    )
  }

  const mirror =
    (action: string) =>
    (args: object): void => {
      const list = Array.isArray(args) ? args : [args]
      if (list.length > 0) tell('DatabaseMiddlewareManager', action, list)
    }
  const order = (action: string) => () => tell('DatabaseMiddlewareManager', action)

  const done = async (work: Promise<unknown>) => {
    await work
  }

  const post = (event: string) => (args: readonly unknown[] | object) =>
    done(native(INTEGRATION_SERVICE, event, Array.isArray(args) ? args : []))

  const notify = (functionName: string) => (args: object) =>
    done(ask('LocalNotification', functionName, (ok, fail) => [args, ok, fail]))

  /** Android with little memory: the next run of the app hears of it, also if it listens late. */
  const lostPicture = () =>
    new Promise((ok, fail) => {
      shell.document.addEventListener('resume', event => {
        const { pluginServiceName, pluginStatus, result } = (event as ResumeEvent).pendingResult ?? {}
        if (pluginServiceName === 'Camera') (pluginStatus === 'OK' ? ok : fail)(result)
      })
    })

  const keepPicture = async (taking: Promise<unknown>) => {
    const taken = await taking.catch(reason => {
      throw CAMERA_CANCELLED.test(reasonOf(reason)) ? new Cancelled() : new Error('Failed to get camera data')
    })
    const address = await files.keep(String(taken)).catch(reasonOf)
    if (!FILE_URI_REGEX.test(address)) throw new Error(`Error on file plugin. Code: ${address}`)
    return address
  }

  /** The plugin writes where newer phones let no app write, and many phones lack it. */
  const shrink = async (options: ThumbnailOptions) => {
    const small = await shrinkPicture(await files.read(options.uri), options)
    const content = await new Promise<Blob | null>(ok =>
      small.toBlob(ok, 'image/jpeg', options.quality / 100),
    )
    if (!content) throw new Error('The picture could not be made smaller')
    return files.store(`${createId()}.jpg`, content)
  }

  const readLastKnownPosition = async () => {
    const { coords } = await readWebPosition(shell.navigator.geolocation)
    const { latitude, longitude, accuracy } = coords
    return { provider: 'NETWORK', latitude, longitude, accuracy }
  }

  return {
    DatabaseMiddlewareManager: {
      ...each(['login', 'logout', 'cleanAll', 'cleanCoordinates'], order),
      ...each(
        [
          'cleanAndTransferDriver',
          'cleanAndTransferEquipment',
          'cleanAndTransferConfiguration',
          'cleanAndTransferMobileDevice',
          'cleanAndTransferRoute',
          'cleanAndTransferETAStops',
          'cleanAndTransferResources',
        ],
        mirror,
      ),
      updateQueueSize: size => tell('DatabaseMiddlewareManager', 'updateQueueSize', [size]),
      getCoordinatesQueueSize: async () =>
        Number(await native('DatabaseMiddlewareManager', 'getCoordinatesQueueSize')),
    },

    VlFenrowDeviceStatistic: {
      registerNumberVersionAndAppStart: version => {
        tell(DEVICE_LOG_SERVICE, 'log', [`Version: ${version}`])
        tell(DEVICE_LOG_SERVICE, 'log', ['DeviceStatistic.appStart'])
      },
      startPeriodicLog: () => tell(DEVICE_LOG_SERVICE, 'startPeriodicLog'),
      startQueueLog: () => tell(DEVICE_LOG_SERVICE, 'startQueueLog'),
    },

    barcodeScanner: {
      scan: async ({ prompt }) => {
        const options = { ...SCAN_OPTIONS, prompt }
        const scanned = await ask('barcodeScanner', 'scan', (ok, fail) => [ok, fail, options])
        if (isRecord(scanned) && scanned.cancelled) throw new Cancelled()
        return toScannedCode(isRecord(scanned) ? String(scanned.text) : '')
      },
    },

    'plugins.launcher': {
      launch: args =>
        new Promise((resolve, reject) => {
          // The launched app may report several times before it's done.
          const successCallback = (result: unknown) => {
            if (result === VL_PRINTER_NOT_INSTALLED_ERROR_CODE) resolve(result)
            if (isRecord(result) && result.isActivityDone) resolve(result as unknown as LauncherResult)
          }
          find('plugins.launcher', 'launch')({ ...args, successCallback, errorCallback: reject })
        }),
    },

    email: {
      open: async args => {
        const result = await ask('email', 'open', (ok, fail) => [args, ok, fail])
        if (isRecord(result) && result.notIsPossible) throw new Error('This phone sends no mail')
      },
    },

    GPSManager: {
      start: () => done(native('GPSManager', 'start')),
      stop: () => done(native('GPSManager', 'stop', [CLEARS_DATA])),
      getLastKnownPosition: args => readInTime(args, readLastKnownPosition),
      getAccuratePosition: args =>
        readInTime(args, () =>
          native('GPSManager', 'getAccuratePosition', ACCURATE_POSITION_ARGS).then(
            toPosition,
            readLastKnownPosition,
          ),
        ),
    },

    vibration: {
      vibrate: ({ timer }) => {
        find('navigator', 'vibrate')(timer)
      },
    },

    WazeNavigator: {
      navigateByPosition: ({ originLocation, destinationLocation }) => {
        find('WazeNavigator', 'navigateByPosition')(originLocation, destinationLocation)
      },
    },

    plugins: {
      IMEI: async () =>
        toText(await ask('plugins', 'IMEI', ok => [(_error: unknown, imei: unknown) => ok(imei)])),
    },

    device: {
      getInfo: async args => toDeviceInfo(await ask('device', 'getInfo', (ok, fail) => [ok, fail, args])),
    },

    NetworkInterface: { getIpAddress: async () => toText(await native('NetworkInterface', 'getIPAddress')) },

    PreferencesManager: {
      store: ([key, value]) => tell('PreferencesManager', 'store', [TEXT_PREFERENCE, key, value]),
    },

    PushNotificationManager: {
      register: async () =>
        toText(await native('PushNotificationManager', 'register', [], LONGEST_DECISION_MS)),
      queryAllPushes: async () => {
        const pushes = await native('PushNotificationManager', 'queryAllPushes')
        return Array.isArray(pushes) ? pushes : []
      },
      deleteAllPushes: () => tell('PushNotificationManager', 'deleteAllPushes'),
      onMessageReceived: nextPush,
    },

    LocalNotification: each(['schedule', 'scheduleNow', 'remove'], notify),

    camera: {
      getPicture: () =>
        keepPicture(ask('camera', 'getPicture', (ok, fail) => [ok, fail, LOW_RES_FILE_PHOTO_ARGS])),
      getLostPicture: () => keepPicture(lostPicture()),
    },

    ImageResizer: {
      resize: async ({ options }) =>
        toText(
          await ask('ImageResizer', 'resize', (ok, fail) => [options, ok, fail]).catch(() => shrink(options)),
        ),
    },

    'filesystem.read': { resolveLocalFileSystemURL: ({ filePath }) => files.read(filePath) },
    'filesystem.delete': {
      resolveLocalFileSystemURL: ({ paths }) => done(Promise.all(paths.map(files.remove))),
    },

    clipboard: {
      copy: text => done(ask('clipboard', 'copy', (ok, fail) => [text, ok, fail])),
    },

    UpdaterManager: {
      dispatchUpdaterEvent: values => done(native('UpdaterManager', 'updateModule', values)),
    },

    VlIntegration: {
      postStartRoute: post('vl.driver.onPostStartRoute'),
      postLoadRoute: post('vl.driver.onPostLoadRoute'),
      postDepartOrigin: post('vl.driver.onPostDepartOrigin'),
      postArriveDestination: post('vl.driver.onPostArriveDestination'),
      postCompleteRoute: post('vl.driver.onPostCompleteRoute'),
      postArriveStop: post('vl.driver.onPostArriveStop'),
      postStartServiceStop: post('vl.driver.onPostStartServiceStop'),
      postDepartStop: post('vl.driver.onPostDepartStop'),
      postReturnDelivery: post('vl.driver.onPostReturnDelivery'),
      postCancelStop: post('vl.driver.onPostCancelStop'),
      postChatConfig: post('vl.mobile.onPostChatConfig'),
      postChatOpen: post('vl.mobile.onPostChatOpen'),
      postLogout: post('vl.mobile.onPostLogout'),
      fetchCallsFromThirdParty: async () =>
        toIntegrationMessage(await native(INTEGRATION_SERVICE, 'vl.driver.fetchCallsFromThirdParty')),
    },
  }
}
