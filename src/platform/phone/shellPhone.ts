import type { Push } from './calls'
import { createEvents, createPushWaiter } from './events'
import { createCall } from './handlers'
import type { Phone } from './phone'
import { isIOS, type Shell } from './shell'
import { createShellHandlers } from './shellHandlers'

/** The phone under the shell in whose web view the app runs. */
export function createShellPhone(shell: Shell): Phone {
  const { document, navigator, cordova } = shell
  const events = createEvents()
  const hasNetwork = () => navigator.connection?.type !== 'none'

  document.addEventListener('pause', () => events.emit('pause'))
  document.addEventListener('resume', () => events.emit('resume'))
  document.addEventListener('online', () => hasNetwork() && events.emit('online'))
  document.addEventListener('offline', () => hasNetwork() || events.emit('offline'))
  document.addEventListener('backbutton', event => {
    event.preventDefault()
    events.emit('back')
  })

  const ready = new Promise<void>(resolve => {
    document.addEventListener('deviceready', () => resolve())
  }).then(() => {
    shell.MobileAccessibility?.usePreferredTextZoom(false)
    if (isIOS(shell)) shell.StatusBar?.overlaysWebView(true)
    cordova.plugins?.diagnostic?.registerLocationStateChangeHandler(state => {
      events.emit(isLocationOn(shell, state) ? 'gpsOn' : 'gpsOff')
    })
    // The phone answers this call with every push.
    const onPush = (push: unknown) => events.emit('push', push as Push)
    cordova.exec(onPush, () => {}, 'PushNotificationManager', 'onMessage', [])
  })

  return {
    ready,
    on: events.on,
    call: createCall(createShellHandlers(shell, createPushWaiter(events))),
    isOnline: hasNetwork,
    isLocationAvailable: () =>
      new Promise(resolve => {
        const { diagnostic } = cordova.plugins ?? {}
        if (!diagnostic) resolve(undefined)
        diagnostic?.isLocationAvailable(resolve, () => resolve(undefined))
      }),
    open: address => {
      cordova.InAppBrowser?.open(address, '_system')
    },
    hideKeyboard: () => shell.Keyboard?.hide?.(),
    hideSplashScreen: () => navigator.splashscreen?.hide(),
  }
}

/** Android tells the mode of its location service, iOS what the driver has allowed. */
function isLocationOn(shell: Shell, state: string): boolean {
  const { locationMode, permissionStatus } = shell.cordova.plugins?.diagnostic ?? {}
  if (isIOS(shell)) {
    return state === permissionStatus?.GRANTED || state === permissionStatus?.GRANTED_WHEN_IN_USE
  }
  return shell.cordova.platformId === 'android' && state !== locationMode?.LOCATION_OFF
}
