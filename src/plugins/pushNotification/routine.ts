import { requestApiCall, SERVER_ON } from '../../calls/connectivity/actions'
import { RESUME_APP, requestPluginCall } from '../../calls/phone/actions'
import { FETCH_USER_CONFIGURATION } from '../../configuration/actions'
import { getPushNotificationEnabled } from '../../configuration/selectors'
import { LOAD } from '../../persistence/actions'
import {
  PUSH_NOTIFICATION_MANAGER,
  PUSH_NOTIFICATION_MANAGER_DELETE_ALL_PUSHES,
  PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED,
  PUSH_NOTIFICATION_MANAGER_QUERY_ALL_PUSHES,
  PUSH_NOTIFICATION_MANAGER_REGISTER,
} from '../../platform/phone/calls'
import { getModuleKey } from '../../session/featureToggle/selectors'
import { REGISTER_DEVICE } from '../../session/mobileDevice/actions'
import { getMobileDeviceId } from '../../session/mobileDevice/selectors'
import { LOGIN } from '../../session/security/actions'
import type { Now } from '../../store/state'
import { latest, type Routine, throttle } from '../../store/watch'
import { isRecord } from '../../util/record'
import { unlessTest } from '../../util/timings'
import {
  ACK_NOTIFICATION_MESSAGES,
  DELETE_ALL_PUSHES,
  ON_MESSAGE_RECEIVED,
  QUERY_ALL_PUSHES,
  REGISTER,
  RETRIEVE_NOTIFICATION_FROM_SEQUENCE,
  RETRIEVE_NOTIFICATION_MESSAGES,
} from './actions'
import { decodePushMessage, type PushMessage, takeNew, takeNext } from './pushes'
import { getLastSequence, getPushKey } from './selectors'

/** Pushes come in bursts. */
const QUERY_INTERVAL_MS = unlessTest(8000, 50)

const register = ({ state }: Now) =>
  getPushNotificationEnabled(state) && getMobileDeviceId(state)
    ? requestPluginCall(PUSH_NOTIFICATION_MANAGER, PUSH_NOTIFICATION_MANAGER_REGISTER, [], REGISTER)
    : undefined

/** Asks for all that the phone holds, and for word of the next one. */
const queryPushes = ({ state }: Now) =>
  getPushNotificationEnabled(state)
    ? [
        requestPluginCall(
          PUSH_NOTIFICATION_MANAGER,
          PUSH_NOTIFICATION_MANAGER_QUERY_ALL_PUSHES,
          [],
          QUERY_ALL_PUSHES,
        ),
        requestPluginCall(
          PUSH_NOTIFICATION_MANAGER,
          PUSH_NOTIFICATION_MANAGER_ON_MESSAGE_RECEIVED,
          [],
          ON_MESSAGE_RECEIVED,
        ),
      ]
    : undefined

/**
 * A new key, like another server, counts from the beginning. What the phone still holds came under the old one, and
 * would pass for the first news.
 */
const forgetOldPushes = ({ state }: Now) =>
  getLastSequence(state) === 0
    ? requestPluginCall(
        PUSH_NOTIFICATION_MANAGER,
        PUSH_NOTIFICATION_MANAGER_DELETE_ALL_PUSHES,
        [],
        DELETE_ALL_PUSHES,
      )
    : queryPushes

/** Pushes get lost and change places: the server says what came after those that are surely next. */
const retrieveFollowing =
  (pushes: readonly PushMessage[]) =>
  ({ state }: Now) => {
    const lastSequence = getLastSequence(state)
    const pushKey = getPushKey(state)
    const news = takeNew(pushes, lastSequence)
    // The phone never forgets a push: known ones are no reason to ask.
    if (!pushKey || !getPushNotificationEnabled(state) || (pushes.length > 0 && news.length === 0)) return
    const messages = takeNext(news, lastSequence)
    return requestApiCall(
      'retrieveNotificationFromSequence',
      {
        pushKey,
        sequence: lastSequence + messages.length,
        messages,
        module: getModuleKey(state),
        ignoreLoadingFeedback: true,
      },
      RETRIEVE_NOTIFICATION_FROM_SEQUENCE,
    )
  }

function readPushes(data: unknown) {
  const held = Array.isArray(data) ? data.filter(isRecord) : []
  const pushes = held.map(({ message }) => decodePushMessage(message)).filter(({ id }) => id !== undefined)
  const unsaid = pushes.flatMap(({ id, type }) => (id !== undefined && !type ? [id] : []))
  return unsaid.length > 0
    ? requestApiCall(
        'retrieveNotificationMessages',
        { notifications: unsaid, allMessages: pushes, ignoreLoadingFeedback: true },
        RETRIEVE_NOTIFICATION_MESSAGES,
      )
    : retrieveFollowing(pushes)
}

/** From the push to the notifications that it announces. What they do to the route: `workflow/load/officeNews`. */
export const pushNotificationRoutine = [
  latest([LOAD, REGISTER_DEVICE.SUCCEEDED, FETCH_USER_CONFIGURATION.SUCCEEDED], () => register),
  latest(REGISTER.SUCCEEDED, () => forgetOldPushes),
  latest(
    [
      LOAD,
      SERVER_ON,
      DELETE_ALL_PUSHES.SUCCEEDED,
      ACK_NOTIFICATION_MESSAGES.SUCCEEDED,
      RESUME_APP,
      ON_MESSAGE_RECEIVED.SUCCEEDED,
    ],
    () => queryPushes,
  ),
  // Without a session nobody could be asked what a push is about.
  latest(LOGIN.SUCCEEDED, ({ payload: { args } }) => (args.ignoreCallsAfterLogin ? queryPushes : undefined)),
  throttle(QUERY_INTERVAL_MS)(QUERY_ALL_PUSHES.SUCCEEDED, ({ payload: { data } }) => readPushes(data)),
  latest(RETRIEVE_NOTIFICATION_MESSAGES.SUCCEEDED, ({ payload: { args, data } }) => {
    if (!data) return
    const said = new Map(data.map(message => [String(message.id), message]))
    return retrieveFollowing(args.allMessages.map(push => said.get(String(push.id)) ?? push))
  }),
] satisfies Routine
