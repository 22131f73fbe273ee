/*
 * Shows the store's current notification, if there is one, as a notice in the driver's language.
 * The notification's `spec` picks a function from `texts`, which turns its `props` into lines and
 * perhaps an icon. Beside the drawing, a listener on the window takes hints away at a later tap.
 * Other kinds stay until something else changes the store.
 */
import IconWifi from '@tabler/icons-react/icons/IconWifi'
import IconWifiOff from '@tabler/icons-react/icons/IconWifiOff'
import { type ReactNode, useEffect } from 'react'
import { type IntlShape, useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { Notice } from '../kit/Notice'
import { ACTION_BUTTON_DEBOUNCE_MS } from '../kit/secondTap'
import { bind } from '../store/bind'
import {
  NOTIFICATION_SPEC_CONNECTIVITY_LOST,
  NOTIFICATION_SPEC_CONNECTIVITY_RESTORED,
  NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT,
  NOTIFICATION_SPEC_PLUGIN_ERROR,
  NOTIFICATION_SPEC_SERVER_ERROR,
  NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR,
  type Notice as NoticeState,
  type NotificationRequest,
  removeNotification,
} from '../ui/notification/actions'
import { getNotification } from '../ui/notification/selectors'
import styles from './Notices.module.css'

type Spec = NotificationRequest['spec']
/**
 * Picks the one request whose `spec` is `Name`, so each function in `texts` sees just the props of
 * its own kind. A new kind of request won't compile until `texts` has an entry for it.
 */
type PropsOf<Name extends Spec> = Extract<NotificationRequest, { readonly spec: Name }>['props']

interface NoticeText {
  readonly lines: readonly string[]
  readonly icon?: ReactNode
}

/** What each kind of notice says. */
const texts: { readonly [Name in Spec]: (props: PropsOf<Name>, intl: IntlShape) => NoticeText } = {
  [NOTIFICATION_SPEC_CONNECTIVITY_LOST]: (_, { formatMessage }) => ({
    lines: [formatMessage({ id: 'loader.server.unreachable' })],
    icon: <IconWifiOff />,
  }),
  [NOTIFICATION_SPEC_CONNECTIVITY_RESTORED]: (_, { formatMessage }) => ({
    lines: [formatMessage({ id: 'loader.server.connected' })],
    icon: <IconWifi />,
  }),
  // Which call it was says nothing to a driver. The number helps whoever is asked.
  [NOTIFICATION_SPEC_SERVER_ERROR]: ({ status }, { formatMessage }) => ({
    lines: [
      [formatMessage({ id: 'server.error' }), status && `(${status})`].filter(Boolean).join(' '),
      formatMessage({ id: 'server.error.advice' }),
    ],
  }),
  // Tries the app's own message for `resourceId` first, then the translation that came along, and
  // at last shows the id itself.
  [NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR]: (
    { resourceId, translation = resourceId },
    { formatMessage, messages },
  ) => ({
    lines: [formatMessage({ id: 'server.error' }), String(messages[resourceId as TextKey] ?? translation)],
  }),
  // Here the request names the message, and `values` fill its placeholders.
  [NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT]: ({ id, values }, { formatMessage }) => ({
    lines: [formatMessage({ id }, values)],
  }),
  [NOTIFICATION_SPEC_PLUGIN_ERROR]: ({ pluginName }, { formatMessage }) => ({
    lines: [
      `${formatMessage({ id: 'plugin.error' })}: ${pluginName}`,
      formatMessage({ id: 'server.error.advice' }),
    ],
  }),
}

/** A hint goes with the next tap. A second one on the same button isn't the next: it's dropped there too. */
function useEndOfHint(notification: NoticeState | undefined, remove: () => void) {
  // A new notification starts this over, with its own start time and listener.
  useEffect(() => {
    if (!notification?.isHint) return
    const start = performance.now()
    const onTap = () => {
      // Taps within the debounce time are passed over, so the second half of a double tap doesn't
      // remove the hint that the first has just raised.
      if (performance.now() - start > ACTION_BUTTON_DEBOUNCE_MS) remove()
    }
    // Capturing on the window runs before the tapped button's own handler. So the old hint is
    // removed first, and one that this tap raises isn't lost with it.
    addEventListener('click', onTap, true)
    // The `true` has to match the one above, or the listener would stay.
    return () => removeEventListener('click', onTap, true)
  }, [notification, remove])
}

export const Notices = bind(
  { notification: getNotification },
  { remove: removeNotification },
)(({ notification, remove }) => {
  const intl = useIntl()
  // Stands before the early return because hooks must run on every render.
  useEndOfHint(notification, remove)
  if (!notification) return null
  // The compiler can't see that `spec` and `props` belong to the same request. The type of `texts`
  // guarantees it, so the cast is only about the call.
  const getText = texts[notification.spec] as (props: unknown, intl: IntlShape) => NoticeText
  return (
    <div className={styles.notices}>
      <Notice type={notification.type} {...getText(notification.props, intl)} />
    </div>
  )
})
