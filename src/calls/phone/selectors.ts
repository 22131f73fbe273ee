import { createSelector } from 'reselect'
import type { RootState } from '../../store/state'
import type { HeldMessage } from './actions'

export const getAll = ({ plugins }: RootState) => plugins
export const getLastPosition = (state: RootState) => getAll(state).lastPosition
const getPlatform = (state: RootState) => getAll(state).device.platform
export const isIOS = (state: RootState) => getPlatform(state).toLowerCase() === 'ios'
export const isPaused = (state: RootState) => getAll(state).isPaused ?? false
export const hasStartedGPS = (state: RootState) => getAll(state).gpsStarted ?? false
/** The other apps' latest message was about stops or orders. */
export const isDeliveryDataFromIntegration = (state: RootState) =>
  getAll(state).integration.hasStopAndOrderIntegrations ?? false

const NONE: readonly HeldMessage[] = []
export const getHeldMessages = (state: RootState) => getAll(state).integration.held ?? NONE

const DEFAULT_PROVIDER = 'NETWORK'

export const getInfoToRegisterDevice = createSelector([getAll], ({ device, network, lastPosition }) => ({
  uniqueDeviceId: device.uuid,
  deviceModel: device.model,
  platform: device.platform,
  platformVersion: device.version,
  registrationIp: network.ip,
  imei: device.imei,
  registrationAccuracy: lastPosition.accuracy,
  registrationLatitude: lastPosition.latitude,
  registrationLongitude: lastPosition.longitude,
  registrationGPSProvider: lastPosition.provider ?? DEFAULT_PROVIDER,
}))

export const getInfoToLogDevice = createSelector([getAll], ({ network, lastPosition }) => ({
  fromIP: network.ip,
  accuracy: lastPosition.accuracy,
  latitude: lastPosition.latitude,
  longitude: lastPosition.longitude,
  gpsProvider: lastPosition.provider ?? DEFAULT_PROVIDER,
}))
