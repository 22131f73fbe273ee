import type { FormHandle } from '../../kit/useFormHandle'
import {
  type Coordinates,
  type DeviceInfo,
  GPS,
  type NativeResourceMessage,
  type PhoneCallArgs,
  type PhoneCallData,
  type PhoneFunction,
  type PhoneService,
  type Position,
} from '../../platform/phone/calls'
import type { IntegrationMessage } from '../../platform/phone/integration'
import type { Id, OrderRecord } from '../../server/records'
import { type Action, type ActionType, action } from '../../store/action'
import { createRequestActionSet, type RequestActionSet } from '../../store/requestActionSet'

/** A call of a function of the phone, and the set on which the answer comes. */
export interface PluginCall {
  readonly pluginName: PhoneService
  readonly functionName: string
  readonly args: unknown
  readonly actions: RequestActionSet
}

/** Answers name the function, for sets that serve several. */
interface Answer {
  readonly functionName: string
}

export const PLUGIN_CALL_REQUESTED = 'plugins/PLUGIN_CALL_REQUESTED' as ActionType<PluginCall>

/** Asks the phone. Args may hold more than the function takes: all of it comes back with the answer. */
export const requestPluginCall = <
  Service extends PhoneService,
  Name extends PhoneFunction<Service>,
  Args,
  Data,
>(
  pluginName: Service,
  functionName: Name,
  args: PhoneCallArgs<Service, Name> & NoInfer<Args>,
  actions: RequestActionSet<Args, Data> & (PhoneCallData<Service, Name> extends Data ? unknown : never),
): Action<PluginCall> => ({
  type: PLUGIN_CALL_REQUESTED,
  payload: { pluginName, functionName, args, actions: actions as unknown as RequestActionSet },
})

/** The answer to a call that nobody made: the phone has something to tell. */
export const fulfillPluginCall = <
  Service extends PhoneService,
  Name extends PhoneFunction<Service>,
  Args,
  Data,
>(
  type: ActionType<{ readonly args: Args; readonly data: Data }>,
  _pluginName: Service,
  functionName: Name,
  args: PhoneCallArgs<Service, Name> & NoInfer<Args>,
  data: PhoneCallData<Service, Name> & NoInfer<Data>,
): Action => ({ type, payload: { args, functionName, data } })

export const PAUSE_APP = 'plugins/PAUSE_APP' as ActionType
export const pauseApp = action(PAUSE_APP)
export const RESUME_APP = 'plugins/RESUME_APP' as ActionType
export const resumeApp = action(RESUME_APP)

/** Orders that another app delivered and that the stop doesn't have yet. */
export const INTEGRATION_WORKER_ADD_ORDERS = 'plugins/INTEGRATION_WORKER_ADD_ORDERS' as ActionType<
  readonly { readonly order: OrderRecord; readonly stopId: Id }[]
>

/** A message of another app for which it's too early, with the route that was driven then. */
export interface HeldMessage extends IntegrationMessage {
  readonly routeId?: Id
}
export const HELD_MESSAGE = 'plugins/HELD_MESSAGE' as ActionType<HeldMessage>
export const holdMessage = action(HELD_MESSAGE)
export const RELEASED_MESSAGE = 'plugins/RELEASED_MESSAGE' as ActionType<HeldMessage>
export const releaseMessage = action(RELEASED_MESSAGE)

/** The login page is open: another app may have left a user name and a password for its form. */
export const CHECK_INTEGRATION_DATA = 'plugins/CHECK_INTEGRATION_DATA' as ActionType<FormHandle>
export const checkIntegrationData = action(CHECK_INTEGRATION_DATA)

const createSet = <Args, Data = undefined>(name: string) =>
  createRequestActionSet<Args, Data>('plugins', name)

type Nothing = readonly []
type EmptyRecord = Readonly<Record<string, never>>

export const GPS_START = createSet<EmptyRecord>('GPS_START')
export const GPS_STOP = createSet<EmptyRecord>('GPS_STOP')
export const startGps = () => requestPluginCall(GPS, 'start', {}, GPS_START)
export const stopGps = () => requestPluginCall(GPS, 'stop', {}, GPS_STOP)

/** The stop event whose place is wanted. */
export interface StopPositionArgs {
  readonly routeId: Id
  readonly stopKeys: readonly string[]
  readonly requestedAt: string
}

export const GET_ACCURATE_POSITION = createSet<{ gpsTimeout: number }, Position>('GET_ACCURATE_POSITION')
export const READ_CURRENT_LOCATION_TO_ARRIVE = createSet<StopPositionArgs, Position>(
  'READ_CURRENT_LOCATION_TO_ARRIVE',
)
export const READ_CURRENT_LOCATION_TO_START_SERVICE = createSet<StopPositionArgs, Position>(
  'READ_CURRENT_LOCATION_TO_START_SERVICE',
)
export const READ_CURRENT_LOCATION_TO_SIGN = createSet<StopPositionArgs, Position>(
  'READ_CURRENT_LOCATION_TO_SIGN',
)
export const READ_CURRENT_LOCATION_TO_DEPART = createSet<StopPositionArgs, Position>(
  'READ_CURRENT_LOCATION_TO_DEPART',
)
export const READ_CURRENT_LOCATION_TO_HOS = createSet<
  { readonly eventType: string; readonly eventTime: string; readonly driverId: Id },
  Position
>('READ_CURRENT_LOCATION_TO_HOS')
export const READ_CURRENT_LOCATION_TO_WAZE = createSet<
  { readonly destinationLocation: Coordinates; readonly accuracyMetersToIgnorePosition?: number },
  Position
>('READ_CURRENT_LOCATION_TO_WAZE')
export const READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR = createSet<
  { readonly gpsTimeout: true },
  Position
>('READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR')

export const GET_DEVICE_INFO = createSet<Nothing, DeviceInfo>('GET_DEVICE_INFO')
export const GET_IP_ADDRESS = createSet<Nothing, string>('GET_IP_ADDRESS')
export const GET_IMEI = createSet<Nothing, string>('GET_IMEI')

export const DATABASE_LOGIN = createSet<Nothing>('DATABASE_LOGIN')
export const DATABASE_LOGOUT = createSet<Nothing>('DATABASE_LOGOUT')
export const DATABASE_CLEAN_AND_TRANSFER_DEVICE = createSet<object>('DATABASE_CLEAN_AND_TRANSFER_DEVICE')
export const DATABASE_CLEAN_AND_TRANSFER_ROUTE = createSet<object>('DATABASE_CLEAN_AND_TRANSFER_ROUTE')
export const DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS = createSet<readonly object[]>(
  'DATABASE_CLEAN_AND_TRANSFER_ETA_STOPS',
)
export const DATABASE_CLEAN_AND_TRANSFER_RESOURCES = createSet<readonly NativeResourceMessage[]>(
  'DATABASE_CLEAN_AND_TRANSFER_RESOURCES',
)
export const DATABASE_UPDATE_QUEUE_SIZE = createSet<number>('DATABASE_UPDATE_QUEUE_SIZE')
export const DATABASE_CLEAN_COORDINATES = createSet<EmptyRecord>('DATABASE_CLEAN_COORDINATES')
export const DATABASE_CLEAN_ALL = createSet<EmptyRecord>('DATABASE_CLEAN_ALL')

/** Answers whatever is posted to other apps; the answers name the function. */
export const INTEGRATE_APP = createSet<readonly unknown[]>('INTEGRATE_APP') as RequestActionSet<
  readonly unknown[]
> & { readonly [Member in 'SUCCEEDED' | 'FAILED']: ActionType<Answer> }
export const RECEIVE_INTEGRATION_DATA = createSet<Nothing, IntegrationMessage | undefined>(
  'RECEIVE_INTEGRATION_DATA',
)

export const SEND_DIAGNOSTIC_TO_EMAIL = createSet<PhoneCallArgs<'email', 'open'>>('SEND_DIAGNOSTIC_TO_EMAIL')
export const COPY_TEXT_CLIPBOARD = createSet<string>('COPY_TEXT_CLIPBOARD')
export const DISPATCH_UPDATE_EVENT =
  createSet<PhoneCallArgs<'UpdaterManager', 'dispatchUpdaterEvent'>>('DISPATCH_UPDATE_EVENT')
export const VIBRATE_DEVICE = createSet<{ readonly timer: readonly number[] }>('VIBRATE_DEVICE')
