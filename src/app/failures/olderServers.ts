import {
  type ErrorHandler,
  type FailedCall,
  isAnsweredOn,
  sendAgain,
} from '../../calls/connectivity/failedCall'
import { buildInfo } from '../../platform/buildInfo'
import { AVAILABLE_GPS_PROVIDERS_ON_SERVER, NEWER_GPS_PROVIDERS } from '../../platform/phone/calls'
import { RETRIEVE_NOTIFICATION_FROM_SEQUENCE } from '../../plugins/pushNotification/actions'
import { FETCH_ROUTE_DETAILS } from '../../route/actions'
import { getServerErrorResourceKey } from '../../server/apiError'
import { type FeatureToggles, setFeatureToggles } from '../../session/featureToggle/actions'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import { BIND_MODULE, UPDATE_PUSH_KEY } from '../../session/mobileDevice/actions'
import { send } from '../../store/effects'
import type { RootState } from '../../store/state'
import { STOP_GEOLOCATION_CALLS } from './callTraits'

/** How an older server shows that it doesn't know something, and how it's asked instead from then on. */
interface Fallback {
  applies(failed: FailedCall, state: RootState): boolean
  readonly toggles: Partial<FeatureToggles>
  change(args: Readonly<Record<string, unknown>>): object
}

const UNKNOWN_DB_ERROR_KEY = 'System.Uknown_DB_Error'
const MODULE_ERROR_KEYS = ['ModuleNotFound', 'MobileDevice.DeviceNotFound', 'EntityNotFound']

const newerProviderIndex = (args: object): number =>
  (NEWER_GPS_PROVIDERS as readonly unknown[]).indexOf((args as { provider?: unknown }).provider)

const fallbacks: readonly Fallback[] = [
  {
    applies: (failed, state) =>
      isAnsweredOn(failed, FETCH_ROUTE_DETAILS) &&
      getServerErrorResourceKey(failed.error) === UNKNOWN_DB_ERROR_KEY &&
      orderWithKeyEnabled(state),
    toggles: { orderWithKey: false },
    change: () => ({ orderWithKeyEnabled: false }),
  },
  {
    applies: failed =>
      isAnsweredOn(failed, BIND_MODULE, UPDATE_PUSH_KEY, RETRIEVE_NOTIFICATION_FROM_SEQUENCE) &&
      !failed.args.retried &&
      (failed.error.status === 400 ||
        MODULE_ERROR_KEYS.includes(getServerErrorResourceKey(failed.error) ?? '')),
    toggles: { moduleVersion: false },
    change: () => ({ module: buildInfo.consumer.toUpperCase(), retried: true }),
  },
  {
    applies: ({ callName, error, args }) =>
      STOP_GEOLOCATION_CALLS.has(callName) &&
      error.status === 400 &&
      !args.retried &&
      newerProviderIndex(args) >= 0,
    toggles: { gpsProviders: false },
    change: args => ({
      provider: AVAILABLE_GPS_PROVIDERS_ON_SERVER[newerProviderIndex(args)],
      retried: true,
    }),
  },
]

export const olderServerHandlers: readonly ErrorHandler[] = fallbacks.map(({ applies, toggles, change }) => ({
  applies,
  *handle(failed) {
    yield* send(setFeatureToggles(toggles))
    yield* sendAgain(failed, change(failed.args as Readonly<Record<string, unknown>>))
  },
}))
