import { buildInfo } from '../../platform/buildInfo'
import type { UpdaterConfiguration } from '../../server/operations/session'
import type { RootState } from '../../store/state'

const NO_UPDATE: UpdaterConfiguration = {}

export const getMobileDeviceId = ({ mobileDevice }: RootState) => mobileDevice.id
export const getMobileDeviceUserId = ({ mobileDevice }: RootState) => mobileDevice.mobileDeviceUserId
export const getAppVersion = ({ mobileDevice }: RootState) => mobileDevice.appVersion
export const getUpdaterConfiguration = ({ mobileDevice }: RootState) =>
  mobileDevice.updaterConfiguration ?? NO_UPDATE
/** A newer build than this one must be installed first: until then no route can be loaded. */
export const isUpdatePending = (state: RootState) =>
  getAppVersion(state) === buildInfo.version && Object.keys(getUpdaterConfiguration(state)).length > 0
