import type { DeviceInfo, Position } from '../../platform/phone/calls'
import {
  type IntegrationMessage,
  VL_INTEGRATION_ADD_STOP,
  VL_INTEGRATION_RESPONSE_ACTIONS,
} from '../../platform/phone/integration'
import { createReducer, on, replaceOn } from '../../store/reducer'
import {
  GET_ACCURATE_POSITION,
  GET_DEVICE_INFO,
  GET_IMEI,
  GET_IP_ADDRESS,
  GPS_START,
  GPS_STOP,
  HELD_MESSAGE,
  type HeldMessage,
  PAUSE_APP,
  READ_CURRENT_LOCATION_TO_ARRIVE,
  READ_CURRENT_LOCATION_TO_DEPART,
  READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR,
  READ_CURRENT_LOCATION_TO_HOS,
  READ_CURRENT_LOCATION_TO_SIGN,
  READ_CURRENT_LOCATION_TO_START_SERVICE,
  READ_CURRENT_LOCATION_TO_WAZE,
  RECEIVE_INTEGRATION_DATA,
  RELEASED_MESSAGE,
  RESUME_APP,
} from './actions'

interface PluginsState {
  /** The last usable one, also from an earlier run of the app. All zeros until there is one. */
  readonly lastPosition: Position
  /** Texts are empty until the phone has told them; many phones don't tell the IMEI. */
  readonly device: DeviceInfo & { readonly imei?: string }
  readonly network: { readonly ip: string }
  readonly integration: {
    /** Whether the latest message of another app was about stops or orders. */
    readonly hasStopAndOrderIntegrations?: boolean
    /** The last one that added a stop. */
    readonly data?: IntegrationMessage
    /** Those for which it's too early, in their order. */
    readonly held?: readonly HeldMessage[]
  }
  /** The phone has been asked to record its way. */
  readonly gpsStarted?: boolean
  /** The app lies in the background. */
  readonly isPaused?: boolean
}

const initialState: PluginsState = {
  lastPosition: { latitude: 0, longitude: 0, provider: 'NETWORK', accuracy: 0 },
  device: { uuid: '', version: '', platform: '', model: '' },
  network: { ip: '' },
  integration: {},
}

const positionAnswers = [
  GET_ACCURATE_POSITION.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_ARRIVE.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_START_SERVICE.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_SIGN.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_DEPART.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_HOS.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_WAZE.SUCCEEDED,
  READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR.SUCCEEDED,
]

const withHeld = (
  plugins: PluginsState,
  change: (held: readonly HeldMessage[]) => readonly HeldMessage[],
): PluginsState => ({
  ...plugins,
  integration: { ...plugins.integration, held: change(plugins.integration.held ?? []) },
})

export const reducer = createReducer<PluginsState>(
  initialState,
  on(positionAnswers, (plugins, { data }) => {
    const { latitude, longitude, provider, accuracy, timestamp } = data
    // Phones without a position say that they are at 0°.
    if (!latitude || !longitude) return
    plugins.lastPosition = { latitude, longitude, provider: provider?.toUpperCase(), accuracy, timestamp }
  }),
  on(GET_DEVICE_INFO.SUCCEEDED, (plugins, { data }) => {
    const { uuid, version, platform, model } = data
    Object.assign(plugins.device, { uuid, version, platform: platform.toUpperCase(), model })
  }),
  on(GET_IMEI.SUCCEEDED, (plugins, { data }) => {
    plugins.device.imei = data
  }),
  on(GET_IP_ADDRESS.SUCCEEDED, (plugins, { data }) => {
    plugins.network.ip = data
  }),
  on(RECEIVE_INTEGRATION_DATA.SUCCEEDED, ({ integration }, { data }) => {
    integration.hasStopAndOrderIntegrations = VL_INTEGRATION_RESPONSE_ACTIONS.includes(data?.action)
    if (data?.action === VL_INTEGRATION_ADD_STOP) Object.assign(integration, { data })
  }),
  replaceOn(HELD_MESSAGE, (plugins, message) => withHeld(plugins, held => [...held, message])),
  replaceOn(RELEASED_MESSAGE, (plugins, message) =>
    withHeld(plugins, held => held.filter(other => other !== message)),
  ),
  on(GPS_START.REQUESTED, plugins => {
    plugins.gpsStarted = true
  }),
  on(GPS_STOP.REQUESTED, plugins => {
    plugins.gpsStarted = false
  }),
  on(PAUSE_APP, plugins => {
    plugins.isPaused = true
  }),
  on(RESUME_APP, plugins => {
    plugins.isPaused = false
  }),
)

/** An app that was closed while it was paused starts in the foreground. */
export const toStored = ({ isPaused: _, ...stored }: PluginsState) => stored

declare module '../../store/state' {
  interface RootState {
    readonly plugins: ReturnType<typeof reducer>
  }
}
