import { createCallSet } from '../../server/callSet'
import type { NotificationMessage } from '../../server/operations/notifications'
import { type ActionType, action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'

/** Gives the phone's push key. */
export const REGISTER = createRequestActionSet<readonly [], string>('pushNotification', 'REGISTER')
export const ON_MESSAGE_RECEIVED = createRequestActionSet<readonly [], unknown>(
  'pushNotification',
  'ON_MESSAGE_RECEIVED',
)
/** Gives all pushes that the phone holds. */
export const QUERY_ALL_PUSHES = createRequestActionSet<readonly [], unknown>(
  'pushNotification',
  'QUERY_ALL_PUSHES',
)
export const DELETE_ALL_PUSHES = createRequestActionSet<readonly []>('pushNotification', 'DELETE_ALL_PUSHES')

type Messages = readonly Partial<NotificationMessage>[]

export const RETRIEVE_NOTIFICATION_FROM_SEQUENCE = createCallSet<
  'retrieveNotificationFromSequence',
  /** Pushes that came with all they say. */
  { readonly messages: Messages }
>('pushNotification', 'RETRIEVE_NOTIFICATION_FROM_SEQUENCE')
export const RETRIEVE_NOTIFICATION_MESSAGES = createCallSet<
  'retrieveNotificationMessages',
  /** All pushes at hand, those that say nothing but their id among them. */
  { readonly allMessages: Messages }
>('pushNotification', 'RETRIEVE_NOTIFICATION_MESSAGES')
export const ACK_NOTIFICATION_MESSAGES = createCallSet<'ackNotificationMessages'>(
  'pushNotification',
  'ACK_NOTIFICATION_MESSAGES',
)

export const UPDATE_LAST_SEQUENCE = 'pushNotification/UPDATE_LAST_SEQUENCE' as ActionType<number>
export const updateLastSequence = action(UPDATE_LAST_SEQUENCE)
