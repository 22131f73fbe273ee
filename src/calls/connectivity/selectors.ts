import { createSelector } from 'reselect'
import { buildInfo } from '../../platform/buildInfo'
import type { ApiCallName } from '../../server/callServer'
import { moduleVersionEnabled } from '../../session/featureToggle/selectors'
import { getMobileDeviceUserId } from '../../session/mobileDevice/selectors'
import { getTargetUrl } from '../../session/security/selectors'
import { getServer } from '../../session/settings/selectors'
import type { RootState } from '../../store/state'

export const isNetworkOn = ({ connectivity }: RootState) => connectivity.isNetworkOn
export const isServerOn = ({ connectivity }: RootState) => connectivity.isServerOn
export const isConnected = (state: RootState) => isNetworkOn(state) && isServerOn(state)
export const wasConnected = ({ connectivity }: RootState) => connectivity.wasConnected ?? true
export const isGPSOn = ({ connectivity }: RootState) => connectivity.isGPSOn
export const hasPendingRequests = ({ connectivity }: RootState) =>
  Object.keys(connectivity.pendingRequests).length > 0
/** Such a call is under way. */
export const isPending = ({ connectivity }: RootState, callName: ApiCallName) =>
  Object.values(connectivity.pendingRequests).includes(callName)
export const getLoadingTextResource = ({ connectivity }: RootState) => connectivity.loadingTextResource

/** Where calls go: the address that the login answered with, else the one in the settings. */
export const serverSelector = (state: RootState): string => getTargetUrl(state) || getServer(state)

export const defaultHeaders = createSelector(
  [moduleVersionEnabled, getMobileDeviceUserId],
  (hasModuleVersion, userId): Readonly<Record<string, string>> => ({
    'Velmora-Module': hasModuleVersion ? buildInfo.module : buildInfo.consumer.toUpperCase(),
    // Before the phone is bound to a user there is no id, and no header.
    ...(userId ? { 'Velmora-LAI': String(userId) } : {}),
  }),
)
