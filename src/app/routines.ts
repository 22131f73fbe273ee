import { featureToggleRoutine } from '../configuration/featureToggle/routine'
import { configurationRoutine } from '../configuration/routine'
import { hosRoutine } from '../driver/routine'
import { i18nRoutine } from '../i18n/routine'
import { paymentMethodRoutine } from '../paymentMethod/routine'
import { nativeMirrorRoutine } from '../plugins/nativeMirror/routine'
import { pluginsRoutine } from '../plugins/phone/routine'
import { queueRoutine } from '../server/queue/routine'
import { connectivityRoutine } from '../server/requests/routine'
import { workerRoutine } from '../server/worker/routine'
import { mobileDeviceRoutine } from '../session/mobileDevice/routine'
import { qrcodeRoutine } from '../session/qrcode/routine'
import { logoutRoutine } from '../session/security/logout'
import { passwordRoutine } from '../session/security/password'
import { settingsRoutine } from '../session/settings/routine'
import { loginRoutine } from '../session/start/routine'
import { stopServiceRoutines } from '../stopService/routines'
import type { Routine } from '../store/watch'
import { workflowRoutines } from '../workflow/routines'
import { formRoutine, keyboardRoutine } from './form/routine'
import { notificationRoutine } from './notification/routine'
import { firstScreensRoutine } from './ui/firstScreens'
import { uiRoutine } from './ui/routine'

/**
 * All side effects, in the order in which they hear of an action. Each lives and fails by itself: an error in one
 * of them leaves the others running.
 */
export const routines: Readonly<Record<string, Routine>> = {
  configurationRoutine,
  connectivityRoutine,
  featureToggleRoutine,
  formRoutine,
  i18nRoutine,
  keyboardRoutine,
  notificationRoutine,
  uiRoutine,
  firstScreensRoutine,
  qrcodeRoutine,
  pluginsRoutine,
  queueRoutine,
  logoutRoutine,
  passwordRoutine,
  settingsRoutine,
  mobileDeviceRoutine,
  nativeMirrorRoutine,
  loginRoutine,
  paymentMethodRoutine,
  ...workflowRoutines,
  ...stopServiceRoutines,
  hosRoutine,
  workerRoutine,
}
