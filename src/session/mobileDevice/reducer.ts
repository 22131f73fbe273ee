import type { UpdaterConfiguration } from '../../server/operations/session'
import type { Id } from '../../server/records'
import { createReducer, on } from '../../store/reducer'
import { isRecord } from '../../util/record'
import { BIND_MODULE, FETCH_APP_VERSION, REGISTER_DEVICE, RESET_MOBILE_DEVICE_REDUCER_STATE } from './actions'

/** How the server knows this phone. */
interface MobileDeviceState {
  /** Null until the phone is registered. */
  readonly id: Id | null
  /** Of the phone's binding to this app: every call names it. */
  readonly mobileDeviceUserId?: Id
  /** The version that the server knows of. */
  readonly appVersion?: string
  /** A newer build that must be installed. */
  readonly updaterConfiguration?: UpdaterConfiguration
}

const initialState: MobileDeviceState = { id: null }

export const reducer = createReducer<MobileDeviceState>(
  initialState,
  on(REGISTER_DEVICE.SUCCEEDED, (device, { data }) => {
    device.id = data?.id ?? null
  }),
  on(BIND_MODULE.SUCCEEDED, (device, { args, data }) => {
    device.mobileDeviceUserId = data?.id
    device.appVersion = args.version
  }),
  on(FETCH_APP_VERSION.SUCCEEDED, (device, { data }) => {
    device.updaterConfiguration = isRecord(data) ? data : undefined
  }),
  on(FETCH_APP_VERSION.FAILED, device => {
    device.updaterConfiguration = undefined
  }),
  on(RESET_MOBILE_DEVICE_REDUCER_STATE, () => initialState),
)

declare module '../../store/state' {
  interface RootState {
    readonly mobileDevice: ReturnType<typeof reducer>
  }
}
