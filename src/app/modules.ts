import * as featureToggle from '../configuration/featureToggle/reducer'
import * as configuration from '../configuration/reducer'
import * as localNotification from '../driver/localNotification/reducer'
import * as driver from '../driver/reducer'
import * as equipment from '../equipment/reducer'
import * as i18n from '../i18n/reducer'
import * as paymentMethod from '../paymentMethod/reducer'
import * as camera from '../plugins/camera/reducer'
import * as chat from '../plugins/chat/reducer'
import * as plugins from '../plugins/phone/reducer'
import * as pushNotification from '../plugins/pushNotification/reducer'
import * as route from '../route/reducer'
import * as routeView from '../routeView/reducer'
import * as connectivity from '../server/connectivity/reducer'
import * as queue from '../server/queue/reducer'
import * as mobileDevice from '../session/mobileDevice/reducer'
import * as qrcode from '../session/qrcode/reducer'
import * as security from '../session/security/reducer'
import * as settings from '../session/settings/reducer'
import type { Reducer } from '../store/reducer'
import type { Moment } from '../store/sendable'
import * as survey from '../survey/reducer'
import * as audit from '../workflow/audit/reducer'
import * as notification from './notification/reducer'
import type { Storing } from './persistence/engine'
import * as ui from './ui/reducer'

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
  ui,
}

type Modules = typeof modules
export type RootState = { readonly [Key in keyof Modules]: ReturnType<Modules[Key]['reducer']> }
/** What a function knows that makes actions: the state, and the time of the tap. */
export type Now = Moment<RootState>

interface Module<State> {
  readonly reducer: Reducer<State>
  readonly toStored?: Storing<State>
  /** Lays the stored branch over the first one; without it they're merged key by key. */
  readonly restore?: (initial: State, stored: unknown) => State
}

export const stateModules: { readonly [Key in keyof RootState]: Module<RootState[Key]> } = modules
