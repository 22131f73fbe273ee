import * as connectivity from '../calls/connectivity/reducer'
import * as neededCalls from '../calls/neededCalls/reducer'
import * as plugins from '../calls/phone/reducer'
import * as queue from '../calls/queue/reducer'
import * as configuration from '../configuration/reducer'
import * as localNotification from '../driver/localNotification/reducer'
import * as driver from '../driver/reducer'
import * as equipment from '../equipment/reducer'
import * as i18n from '../i18n/reducer'
import * as qrcode from '../login/qrcode/reducer'
import type { Storing } from '../persistence/engine'
import * as camera from '../plugins/camera/reducer'
import * as chat from '../plugins/chat/reducer'
import * as pushNotification from '../plugins/pushNotification/reducer'
import * as paymentMethod from '../route/paymentMethod/reducer'
import * as route from '../route/reducer'
import * as routeView from '../routeView/reducer'
import * as featureToggle from '../session/featureToggle/reducer'
import * as mobileDevice from '../session/mobileDevice/reducer'
import * as security from '../session/security/reducer'
import * as settings from '../session/settings/reducer'
import * as audit from '../stopService/audit/reducer'
import type { Reducer } from '../store/reducer'
import type { RootState } from '../store/state'
import * as survey from '../survey/reducer'
import * as notification from '../ui/notification/reducer'
import * as ui from '../ui/reducer'
import * as today from '../ui/today'

/**
 * Every state module that has a branch in the store, under its key. The keys are stored: they never change.
 * A module says beside its reducer what becomes of its branch in storage; one that says nothing is stored whole.
 */
const modules = {
  audit,
  camera,
  chat,
  configuration,
  connectivity,
  driver,
  equipment,
  featureToggle,
  i18n,
  mobileDevice,
  neededCalls,
  notification,
  pushNotification,
  localNotification,
  paymentMethod,
  plugins,
  qrcode,
  queue,
  route,
  routeView,
  security,
  settings,
  survey,
  today,
  ui,
}

interface Module<State> {
  readonly reducer: Reducer<State>
  readonly toStored?: Storing<State>
  /** Lays the stored branch over the first one; without it they're merged key by key. */
  readonly restore?: (initial: State, stored: unknown) => State
}

export const stateModules: { readonly [Key in keyof RootState]: Module<RootState[Key]> } = modules
