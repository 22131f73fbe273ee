import { gpsOff, gpsOn, networkOff, networkOn } from '../calls/connectivity/actions'
import { fulfillPluginCall, pauseApp, resumeApp } from '../calls/phone/actions'
import type { OpenDialogs } from '../kit/openDialogs'
import {
  PUSH_NOTIFICATION_MANAGER,
  PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED,
} from '../platform/phone/calls'
import type { Phone } from '../platform/phone/phone'
import { ON_MESSAGE_RECEIVED } from '../plugins/pushNotification/actions'
import type { Action } from '../store/action'
import { announcePopNavigation } from '../ui/actions'

/** Turns what happens to the phone into actions. Gives back how to stop it. */
export function connectPhone(
  phone: Phone,
  openDialogs: OpenDialogs,
  send: (action: Action) => void,
  save: () => Promise<void>,
): () => void {
  const stops = [
    phone.on('online', () => send(networkOn())),
    phone.on('offline', () => send(networkOff())),
    phone.on('gpsOn', () => send(gpsOn())),
    phone.on('gpsOff', () => send(gpsOff())),
    phone.on('resume', () => send(resumeApp())),
    phone.on('back', () => openDialogs.goBack() || send(announcePopNavigation())),
    phone.on('pause', () => {
      send(pauseApp())
      save()
    }),
    phone.on('push', push =>
      send(
        fulfillPluginCall(
          ON_MESSAGE_RECEIVED.SUCCEEDED,
          PUSH_NOTIFICATION_MANAGER,
          PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED,
          [],
          push,
        ),
      ),
    ),
  ]
  // The events tell only of changes.
  if (!phone.isOnline()) send(networkOff())
  phone.isLocationAvailable().then(isAvailable => {
    if (isAvailable !== undefined) send(isAvailable ? gpsOn() : gpsOff())
  })
  return () => {
    for (const stop of stops) stop()
  }
}
