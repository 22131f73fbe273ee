import type {
  CanceledStopsIntegrationData,
  ChatConfigArgs,
  ChatLogoutArgs,
  IntegrationMessage,
  IntegrationRouteEventArgs,
  IntegrationStopEventArgs,
} from './integration'

// The services of the phone and their functions. The texts are kept with queued calls: they never change.

export const DATABASE = 'DatabaseMiddlewareManager'
export const DATABASE_LOGIN_FUNCTION = 'login'
export const DATABASE_LOGOUT_FUNCTION = 'logout'
export const DATABASE_CLEAN_AND_TRANSFER_DRIVER_FUNCTION = 'cleanAndTransferDriver'
export const DATABASE_CLEAN_AND_TRANSFER_EQUIPMENT_FUNCTION = 'cleanAndTransferEquipment'
export const DATABASE_CLEAN_AND_TRANSFER_CONFIGURATION_FUNCTION = 'cleanAndTransferConfiguration'
export const DATABASE_CLEAN_AND_TRANSFER_DEVICE_FUNCTION = 'cleanAndTransferMobileDevice'
export const DATABASE_CLEAN_AND_TRANSFER_ROUTE_FUNCTION = 'cleanAndTransferRoute'
export const DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS_FUNCTION = 'cleanAndTransferETAStops'
export const DATABASE_CLEAN_AND_TRANSFER_RESOURCES_FUNCTION = 'cleanAndTransferResources'
export const DATABASE_UPDATE_QUEUE_SIZE_FUNCTION = 'updateQueueSize'
export const DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION = 'getCoordinatesQueueSize'
export const DATABASE_CLEAN_COORDINATES_FUNCTION = 'cleanCoordinates'
export const DATABASE_CLEAN_ALL_FUNCTION = 'cleanAll'

export const DEVICE_LOG = 'VlFenrowDeviceStatistic'
export const REGISTER_NUMBER_VERSION_AND_APP_START = 'registerNumberVersionAndAppStart'
export const START_PERIODIC_LOG = 'startPeriodicLog'
export const START_QUEUE_LOG = 'startQueueLog'

export const QRCODE = 'barcodeScanner'
export const QRCODE_SCAN_FUNCTION = 'scan'

export const LAUNCHER = 'plugins.launcher'
export const LAUNCH_FUNCTION = 'launch'
export const LAUNCHER_SUCCESS_CODE = 200
export const LAUNCHER_FAILURE_CODE = 404
/** Stands in place of the whole answer. */
export const VL_PRINTER_NOT_INSTALLED_ERROR_CODE = -1

export const EMAIL = 'email'
const EMAIL_OPEN_FUNCTION = 'open'

export const GPS = 'GPSManager'
export const GPS_START = 'start'
export const GPS_STOP = 'stop'
export const GPS_GET_ACCURATE_POSITION_FUNCTION = 'getAccuratePosition'
export const GPS_GET_LAST_KNOWN_POSITION_FUNCTION = 'getLastKnownPosition'
export const DEFAULT_TIMEOUT_GPS_CALLBACK_MS = 5000

/** Who found a position, in the words that every server takes … */
export const AVAILABLE_GPS_PROVIDERS_ON_SERVER = ['GPS', 'NETWORK'] as const
/** … and in newer words: each stands for the one at its place above. */
export const NEWER_GPS_PROVIDERS = ['FUSED', 'PASSIVE'] as const

export const VIBRATION = 'vibration'
export const VIBRATE = 'vibrate'

export const WAZE = 'WazeNavigator'
export const WAZE_NAVIGATE_BY_POSITION_FUNCTION = 'navigateByPosition'

export const IMEI = 'plugins'
export const GET_IMEI = 'IMEI'

export const DEVICE = 'device'
export const DEVICE_GET_INFO = 'getInfo'

export const NETWORK = 'NetworkInterface'
export const NETWORK_GET_IP_ADDRESS = 'getIpAddress'

export const PREFERENCES_MANAGER = 'PreferencesManager'
export const PREFERENCES_MANAGER_STORE = 'store'
/** The key under which the phone's own services find the server's address. */
export const PREFERENCES_MANAGER_STORE_SERVER = 'serverAddress'

export const PUSH_NOTIFICATION_MANAGER = 'PushNotificationManager'
export const PUSH_NOTIFICATION_MANAGER_REGISTER = 'register'
export const PUSH_NOTIFICATION_MANAGER_QUERY_ALL_PUSHES = 'queryAllPushes'
export const PUSH_NOTIFICATION_MANAGER_DELETE_ALL_PUSHES = 'deleteAllPushes'
export const PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED = 'onMessageReceived'

export const LOCAL_NOTIFICATION = 'LocalNotification'
export const LOCAL_NOTIFICATION_SCHEDULE = 'schedule'
export const LOCAL_NOTIFICATION_SCHEDULE_NOW = 'scheduleNow'
export const LOCAL_NOTIFICATION_REMOVE = 'remove'

export const CAMERA = 'camera'
export const CAMERA_GET_PICTURE_FUNCTION = 'getPicture'
export const CAMERA_GET_LOST_PICTURE_FUNCTION = 'getLostPicture'

export const THUMBNAIL_PLUGIN = 'ImageResizer'
export const THUMBNAIL_FUNCTION = 'resize'

export const FILE_READ = 'filesystem.read'
export const FILE_DELETE = 'filesystem.delete'
export const FILE_OPEN_FILE_FUNCTION = 'resolveLocalFileSystemURL'

export const CLIPBOARD = 'clipboard'
export const CLIPBOARD_COPY_TEXT_FUNCTION = 'copy'

export const VL_UPDATER = 'UpdaterManager'
export const VL_UPDATER_DISPATCH_UPDATE_EVENT = 'dispatchUpdaterEvent'

export const VL_INTEGRATION = 'VlIntegration'
export const VL_INTEGRATION_POST_START_ROUTE = 'postStartRoute'
export const VL_INTEGRATION_POST_LOAD_ROUTE = 'postLoadRoute'
export const VL_INTEGRATION_POST_DEPART_ORIGIN = 'postDepartOrigin'
export const VL_INTEGRATION_POST_ARRIVE_DESTINATION = 'postArriveDestination'
export const VL_INTEGRATION_POST_COMPLETE_ROUTE = 'postCompleteRoute'
export const VL_INTEGRATION_POST_ARRIVE_STOP = 'postArriveStop'
export const VL_INTEGRATION_POST_START_SERVICE_STOP = 'postStartServiceStop'
export const VL_INTEGRATION_POST_DEPART_STOP = 'postDepartStop'
export const VL_INTEGRATION_POST_REDELIVER_STOP = 'postReturnDelivery'
export const VL_INTEGRATION_POST_CANCEL_STOP = 'postCancelStop'
export const VL_INTEGRATION_POST_CHAT_CONFIG = 'postChatConfig'
export const VL_INTEGRATION_POST_CHAT_OPEN = 'postChatOpen'
export const VL_INTEGRATION_POST_LOGOUT = 'postLogout'
export const VL_INTEGRATION_RECEIVE_INTEGRATION_DATA = 'fetchCallsFromThirdParty'

export interface Position {
  readonly latitude: number
  readonly longitude: number
  readonly provider?: string
  /** In metres. */
  readonly accuracy?: number
  /** When it was found, as the phone says it. */
  readonly timestamp?: number | string
}

export interface Coordinates {
  readonly lat: number
  readonly lng: number
}

export interface DeviceInfo {
  readonly uuid: string
  readonly version: string
  readonly platform: string
  readonly model: string
}

/** The text of the code, or the record that it holds as JSON. Anybody can print a code. */
export type ScannedCode = string | Readonly<Record<string, unknown>>

/** How the launched app ended. Some say their code as text. */
export interface LauncherResult {
  readonly isActivityDone: true
  readonly extras?: { readonly code?: number | string; readonly message?: string }
}

/** A push as the phone keeps it: its text is JSON in base64. */
export interface Push {
  readonly message: string
}

/** A text for the phone's own notices. */
export interface NativeResourceMessage {
  readonly i18nlocale: { readonly id: number; readonly description?: string; readonly language?: string }
  readonly key: string
  readonly value: string
  readonly updatedAt: string
}

export interface ThumbnailOptions {
  readonly uri: string
  readonly folderName: string
  readonly quality: number
  readonly width: number
  readonly height: number
}

interface Call<Args, Data = undefined> {
  readonly args: Args
  readonly data: Data
}

type Nothing = readonly [] | Readonly<Record<string, never>>
type PositionArgs = { readonly gpsTimeout?: number | true } | readonly []

/** What every function takes and gives back. A caller may give more than that: it comes back with the answer. */
interface PhoneCalls {
  readonly [DATABASE]: {
    readonly [DATABASE_LOGIN_FUNCTION]: Call<Nothing>
    readonly [DATABASE_LOGOUT_FUNCTION]: Call<Nothing>
    readonly [DATABASE_CLEAN_AND_TRANSFER_DRIVER_FUNCTION]: Call<object>
    readonly [DATABASE_CLEAN_AND_TRANSFER_EQUIPMENT_FUNCTION]: Call<object>
    readonly [DATABASE_CLEAN_AND_TRANSFER_CONFIGURATION_FUNCTION]: Call<object>
    readonly [DATABASE_CLEAN_AND_TRANSFER_DEVICE_FUNCTION]: Call<object>
    readonly [DATABASE_CLEAN_AND_TRANSFER_ROUTE_FUNCTION]: Call<object>
    readonly [DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS_FUNCTION]: Call<readonly object[]>
    readonly [DATABASE_CLEAN_AND_TRANSFER_RESOURCES_FUNCTION]: Call<readonly NativeResourceMessage[]>
    readonly [DATABASE_UPDATE_QUEUE_SIZE_FUNCTION]: Call<number>
    readonly [DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION]: Call<Nothing, number>
    readonly [DATABASE_CLEAN_COORDINATES_FUNCTION]: Call<Nothing>
    readonly [DATABASE_CLEAN_ALL_FUNCTION]: Call<Nothing>
  }
  readonly [DEVICE_LOG]: {
    /** Takes the app's version. */
    readonly [REGISTER_NUMBER_VERSION_AND_APP_START]: Call<string>
    readonly [START_PERIODIC_LOG]: Call<unknown>
    readonly [START_QUEUE_LOG]: Call<unknown>
  }
  readonly [QRCODE]: {
    readonly [QRCODE_SCAN_FUNCTION]: Call<{ readonly prompt: string }, ScannedCode>
  }
  readonly [LAUNCHER]: {
    readonly [LAUNCH_FUNCTION]: Call<
      { readonly actionName: string; readonly extras: readonly object[] },
      LauncherResult | typeof VL_PRINTER_NOT_INSTALLED_ERROR_CODE
    >
  }
  readonly [EMAIL]: {
    readonly [EMAIL_OPEN_FUNCTION]: Call<{
      readonly to: readonly string[]
      readonly subject: string
      /** "base64:", the name of the file, "//" and its content. */
      readonly attachments: string
    }>
  }
  readonly [GPS]: {
    readonly [GPS_START]: Call<Nothing>
    readonly [GPS_STOP]: Call<Nothing>
    readonly [GPS_GET_ACCURATE_POSITION_FUNCTION]: Call<PositionArgs, Position>
    readonly [GPS_GET_LAST_KNOWN_POSITION_FUNCTION]: Call<PositionArgs, Position>
  }
  readonly [VIBRATION]: {
    /** Takes the lengths of the buzzes and of the pauses between them, in ms. */
    readonly [VIBRATE]: Call<{ readonly timer: readonly number[] }>
  }
  readonly [WAZE]: {
    readonly [WAZE_NAVIGATE_BY_POSITION_FUNCTION]: Call<{
      readonly originLocation: Coordinates
      readonly destinationLocation: Coordinates
    }>
  }
  readonly [IMEI]: { readonly [GET_IMEI]: Call<Nothing, string> }
  readonly [DEVICE]: { readonly [DEVICE_GET_INFO]: Call<Nothing, DeviceInfo> }
  readonly [NETWORK]: { readonly [NETWORK_GET_IP_ADDRESS]: Call<Nothing, string> }
  readonly [PREFERENCES_MANAGER]: {
    readonly [PREFERENCES_MANAGER_STORE]: Call<readonly [key: string, value: string]>
  }
  readonly [PUSH_NOTIFICATION_MANAGER]: {
    /** Gives the key under which the server reaches this phone. */
    readonly [PUSH_NOTIFICATION_MANAGER_REGISTER]: Call<Nothing, string>
    /** Gives all pushes that the phone still holds. */
    readonly [PUSH_NOTIFICATION_MANAGER_QUERY_ALL_PUSHES]: Call<Nothing, readonly Push[]>
    readonly [PUSH_NOTIFICATION_MANAGER_DELETE_ALL_PUSHES]: Call<Nothing>
    /** Gives the next push. A newer call cancels the one that waits. */
    readonly [PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED]: Call<Nothing, Push>
  }
  readonly [LOCAL_NOTIFICATION]: {
    /** `text` is the key of a native text, `value` the delay in minutes. The same id replaces. */
    readonly [LOCAL_NOTIFICATION_SCHEDULE]: Call<{
      readonly id: string
      readonly text: string
      readonly type: 'minute'
      readonly value: string
    }>
    readonly [LOCAL_NOTIFICATION_SCHEDULE_NOW]: Call<{ readonly id: string; readonly text: string }>
    readonly [LOCAL_NOTIFICATION_REMOVE]: Call<{ readonly id: string }>
  }
  readonly [CAMERA]: {
    /** Gives the address of the picture's file, which stays until it's deleted. */
    readonly [CAMERA_GET_PICTURE_FUNCTION]: Call<object, string>
    /** The same for a camera during which the phone ended the app. Otherwise it never answers. */
    readonly [CAMERA_GET_LOST_PICTURE_FUNCTION]: Call<object, string>
  }
  readonly [THUMBNAIL_PLUGIN]: {
    /** Gives the address of a new file. */
    readonly [THUMBNAIL_FUNCTION]: Call<{ readonly options: ThumbnailOptions }, string>
  }
  readonly [FILE_READ]: {
    /** Gives the content as a data URL, or an empty text when there is no such file any more. */
    readonly [FILE_OPEN_FILE_FUNCTION]: Call<{ readonly filePath: string }, string>
  }
  readonly [FILE_DELETE]: {
    readonly [FILE_OPEN_FILE_FUNCTION]: Call<{ readonly paths: readonly string[] }>
  }
  readonly [CLIPBOARD]: { readonly [CLIPBOARD_COPY_TEXT_FUNCTION]: Call<string> }
  readonly [VL_UPDATER]: {
    readonly [VL_UPDATER_DISPATCH_UPDATE_EVENT]: Call<
      readonly [url: string, checksum: string, module: 'Driver']
    >
  }
  readonly [VL_INTEGRATION]: {
    readonly [VL_INTEGRATION_POST_START_ROUTE]: Call<IntegrationRouteEventArgs>
    readonly [VL_INTEGRATION_POST_LOAD_ROUTE]: Call<IntegrationRouteEventArgs>
    readonly [VL_INTEGRATION_POST_DEPART_ORIGIN]: Call<IntegrationRouteEventArgs>
    readonly [VL_INTEGRATION_POST_ARRIVE_DESTINATION]: Call<IntegrationRouteEventArgs>
    readonly [VL_INTEGRATION_POST_COMPLETE_ROUTE]: Call<IntegrationRouteEventArgs>
    readonly [VL_INTEGRATION_POST_ARRIVE_STOP]: Call<IntegrationStopEventArgs>
    readonly [VL_INTEGRATION_POST_START_SERVICE_STOP]: Call<IntegrationStopEventArgs>
    readonly [VL_INTEGRATION_POST_DEPART_STOP]: Call<IntegrationStopEventArgs>
    readonly [VL_INTEGRATION_POST_REDELIVER_STOP]: Call<IntegrationStopEventArgs>
    readonly [VL_INTEGRATION_POST_CANCEL_STOP]: Call<CanceledStopsIntegrationData>
    readonly [VL_INTEGRATION_POST_CHAT_CONFIG]: Call<ChatConfigArgs>
    readonly [VL_INTEGRATION_POST_CHAT_OPEN]: Call<Nothing>
    readonly [VL_INTEGRATION_POST_LOGOUT]: Call<ChatLogoutArgs>
    /** Gives the oldest message of another app that nobody has asked for yet. */
    readonly [VL_INTEGRATION_RECEIVE_INTEGRATION_DATA]: Call<Nothing, IntegrationMessage | undefined>
  }
}

export type PhoneService = keyof PhoneCalls
export type PhoneFunction<Service extends PhoneService> = keyof PhoneCalls[Service] & string

type CallOf<Service extends PhoneService, Name> = Name extends keyof PhoneCalls[Service]
  ? PhoneCalls[Service][Name]
  : never
export type PhoneCallArgs<Service extends PhoneService, Name extends PhoneFunction<Service>> =
  CallOf<Service, Name> extends Call<infer Args, unknown> ? Args : never
export type PhoneCallData<Service extends PhoneService, Name extends PhoneFunction<Service>> =
  CallOf<Service, Name> extends Call<unknown, infer Data> ? Data : never
