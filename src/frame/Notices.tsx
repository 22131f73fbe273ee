import IconWifi from '@tabler/icons-react/icons/IconWifi'
import IconWifiOff from '@tabler/icons-react/icons/IconWifiOff'
import type { ReactNode } from 'react'
import { type IntlShape, useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { Notice } from '../kit/Notice'
import { bind } from '../store/bind'
import {
  NOTIFICATION_SPEC_CONNECTIVITY_LOST,
  NOTIFICATION_SPEC_CONNECTIVITY_RESTORED,
  NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT,
  NOTIFICATION_SPEC_PLUGIN_ERROR,
  NOTIFICATION_SPEC_SERVER_ERROR,
  NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR,
  type NotificationRequest,
} from '../ui/notification/actions'
import { getNotification } from '../ui/notification/selectors'
import styles from './Notices.module.css'

type Spec = NotificationRequest['spec']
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
  [NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR]: (
    { resourceId, translation = resourceId },
    { formatMessage, messages },
  ) => ({
    lines: [formatMessage({ id: 'server.error' }), String(messages[resourceId as TextKey] ?? translation)],
  }),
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

export const Notices = bind({ notification: getNotification })(({ notification }) => {
  const intl = useIntl()
  if (!notification) return null
  const getText = texts[notification.spec] as (props: unknown, intl: IntlShape) => NoticeText
  return (
    <div className={styles.notices}>
      <Notice type={notification.type} {...getText(notification.props, intl)} />
    </div>
  )
})
