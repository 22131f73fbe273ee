import type { MessageDescriptor } from 'react-intl'
import { type ActionType, action } from '../../store/action'

export const NOTIFICATION_SPEC_CONNECTIVITY_LOST = 'NOTIFICATION_SPEC_CONNECTIVITY_LOST'
export const NOTIFICATION_SPEC_CONNECTIVITY_RESTORED = 'NOTIFICATION_SPEC_CONNECTIVITY_RESTORED'
export const NOTIFICATION_SPEC_SERVER_ERROR = 'NOTIFICATION_SPEC_SERVER_ERROR'
export const NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR = 'NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR'
export const NOTIFICATION_SPEC_PLUGIN_ERROR = 'NOTIFICATION_SPEC_PLUGIN_ERROR'
export const NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT = 'NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT'

type TextKey = NonNullable<MessageDescriptor['id']>
type TextValues = Readonly<Record<string, string | number>>

/** What a notice says. */
export type NotificationRequest =
  | {
      readonly spec:
        | typeof NOTIFICATION_SPEC_CONNECTIVITY_LOST
        | typeof NOTIFICATION_SPEC_CONNECTIVITY_RESTORED
      readonly props?: undefined
    }
  | {
      readonly spec: typeof NOTIFICATION_SPEC_SERVER_ERROR
      /** Without a status when no answer came. */
      readonly props: { readonly status?: number; readonly operation: string }
    }
  | {
      readonly spec: typeof NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR
      /** `translation` is the server's own text, for a key that the app has none for. */
      readonly props: { readonly resourceId: string; readonly translation?: string }
    }
  | {
      readonly spec: typeof NOTIFICATION_SPEC_PLUGIN_ERROR
      readonly props: {
        readonly pluginName: string
        readonly functionName: string
        readonly operation: string
      }
    }
  | {
      readonly spec: typeof NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT
      readonly props: { readonly id: TextKey; readonly values?: TextValues }
    }

export const NOTIFICATION_TYPE_ERROR = 'error'
export const NOTIFICATION_TYPE_ALERT = 'alert'
export const NOTIFICATION_TYPE_WARNING = 'warning'
export const NOTIFICATION_TYPE_POSITIVE = 'positive'

type NotificationType =
  | typeof NOTIFICATION_TYPE_ERROR
  | typeof NOTIFICATION_TYPE_ALERT
  | typeof NOTIFICATION_TYPE_WARNING
  | typeof NOTIFICATION_TYPE_POSITIVE

/** How long a notice is shown, in ms, unless the sender says otherwise. */
const NOTIFICATION_DURATION = 5_000
/** For senders whose notice needs more time to be read. */
export const NOTIFICATION_CONDITION_DURATION_LONG = 10_000

export type Notice = NotificationRequest & {
  readonly type?: NotificationType
  readonly duration: number
  /** Says why a tap did nothing: the next one ends it. */
  readonly isHint?: boolean
}

export const REQUEST_NOTIFICATION = 'notification/REQUEST_NOTIFICATION' as ActionType<Notice>
/** Shows a notice in place of the one that is there. It goes away by itself. */
export const requestNotification = action(
  REQUEST_NOTIFICATION,
  (request: NotificationRequest, type?: NotificationType, duration: number = NOTIFICATION_DURATION) => ({
    ...request,
    type,
    duration,
  }),
)

/** A notice that is a text of the app. */
export const notice = (id: TextKey, type?: NotificationType, values?: TextValues, duration?: number) =>
  requestNotification(
    { spec: NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT, props: { id, values } },
    type,
    duration,
  )

/** Says what is missing, or in the way, where the driver taps. */
export const hint = (id: TextKey) => {
  const { type, payload } = notice(id, NOTIFICATION_TYPE_ERROR)
  return { type, payload: { ...payload, isHint: true } }
}

export const REMOVE_NOTIFICATION = 'notification/REMOVE_NOTIFICATION' as ActionType
export const removeNotification = action(REMOVE_NOTIFICATION)
