import { createConnectivityRoutine } from '../calls/connectivity/routine'
import { neededCallsRoutine } from '../calls/neededCalls/routine'
import { pluginsRoutine } from '../calls/phone/routine'
import { queueRoutine } from '../calls/queue/routine'
import { emailRoutine } from '../documents/email/routine'
import { printingRoutine } from '../documents/printing/routine'
import { selfBillingRoutine } from '../documents/selfBilling/routine'
import { helperLoginRoutine } from '../helpers/login'
import { helperSearchRoutine } from '../helpers/search'
import { pauseRemindersRoutine } from '../hours/reminders/pauses'
import { phoneNoticesRoutine } from '../hours/reminders/phoneNotices'
import { hosRoutine } from '../hours/routine'
import { runningEventRoutine } from '../hours/runningEvent'
import { configurationRoutine } from '../login/configuration'
import { featureToggleRoutine } from '../login/featureToggles'
import { firstScreensRoutine } from '../login/firstScreens'
import { formRoutine, keyboardRoutine } from '../login/form/routine'
import { i18nRoutine } from '../login/language'
import { leftOverRouteRoutine } from '../login/leftOverRoute'
import { logoutRoutine } from '../login/logout'
import { mobileDeviceRoutine } from '../login/mobileDevice'
import { loginByOtherAppRoutine } from '../login/otherApps'
import { passwordRoutine } from '../login/password'
import { qrcodeRoutine } from '../login/qrcode/routine'
import { loginRoutine } from '../login/routine'
import { settingsRoutine } from '../login/settings'
import { orderRoutines } from '../orders/routines'
import { newLocationRoutine } from '../places/newLocation'
import { photoAlbumRoutine } from '../plugins/camera/album'
import { photoUploadRoutine } from '../plugins/camera/upload'
import { chatRoutine } from '../plugins/chat/routine'
import { deviceLogRoutine } from '../plugins/deviceLog/routine'
import { nativeMirrorRoutine } from '../plugins/nativeMirror/routine'
import { eventsForOtherAppsRoutine } from '../plugins/otherApps/events'
import { messagesOfOtherAppsRoutine } from '../plugins/otherApps/messages'
import { pushNotificationRoutine } from '../plugins/pushNotification/routine'
import { documentsRoutine } from '../route/documents/routine'
import { workerRoutine } from '../route/jobs/routine'
import { paymentMethodRoutine } from '../route/paymentMethod/routine'
import { createStopServiceRoutines } from '../stopService/routines'
import type { Routine } from '../store/watch'
import { surveyRoutine } from '../survey/routine'
import { notificationRoutine } from '../ui/notification/routine'
import { uiRoutine } from '../ui/routine'
import { workflowRoutines } from '../workflow/routines'
import { analyticsRoutine } from './analytics/routine'
import { departure } from './atStop/departure'
import { API_ERROR_HANDLERS } from './failures/errorHandlers'
import { menuRoutine } from './menus/routine'

/**
 * All side effects, in the order in which they hear of an action. Each lives and fails by itself: an error in one
 * of them leaves the others running.
 */
export const routines: Readonly<Record<string, Routine>> = {
  configurationRoutine,
  connectivityRoutine: createConnectivityRoutine(API_ERROR_HANDLERS),
  neededCallsRoutine,
  leftOverRouteRoutine,
  featureToggleRoutine,
  formRoutine,
  i18nRoutine,
  keyboardRoutine,
  notificationRoutine,
  uiRoutine,
  menuRoutine,
  firstScreensRoutine,
  qrcodeRoutine,
  pluginsRoutine,
  queueRoutine,
  // Before the logout forgets who is logged out.
  chatRoutine,
  logoutRoutine,
  passwordRoutine,
  settingsRoutine,
  mobileDeviceRoutine,
  nativeMirrorRoutine,
  photoAlbumRoutine,
  photoUploadRoutine,
  deviceLogRoutine,
  pushNotificationRoutine,
  eventsForOtherAppsRoutine,
  messagesOfOtherAppsRoutine,
  loginByOtherAppRoutine,
  loginRoutine,
  paymentMethodRoutine,
  documentsRoutine,
  printingRoutine,
  emailRoutine,
  selfBillingRoutine,
  ...workflowRoutines,
  ...createStopServiceRoutines(departure),
  ...orderRoutines,
  newLocationRoutine,
  // Opened by an event before anything waits for its end.
  surveyRoutine,
  hosRoutine,
  runningEventRoutine,
  pauseRemindersRoutine,
  phoneNoticesRoutine,
  helperLoginRoutine,
  helperSearchRoutine,
  workerRoutine,
  analyticsRoutine,
}
