import IconAlertTriangle from '@tabler/icons-react/icons/IconAlertTriangle'
import { useEffect, useState } from 'react'
import { getBaseMessages, loadBaseMessages } from '../i18n/base'
import type { TextKey } from '../i18n/messages'
import { Button } from '../kit/Button'
import { KitProvider } from '../kit/KitProvider'
import { Placeholder } from '../kit/Placeholder'
import styles from './StartMessage.module.css'

interface StartMessageProps {
  readonly text: TextKey
  /** Without it something is still going on. */
  readonly onRetry?: () => void
}

/** Stands there as long as there's no app. The driver's language isn't known yet, so it speaks the phone's. */
export function StartMessage({ text, onRetry }: StartMessageProps) {
  const [messages, setMessages] = useState(getBaseMessages('en'))
  useEffect(() => {
    const locale = navigator.language.slice(0, 2)
    const show = () => setMessages(getBaseMessages(locale))
    loadBaseMessages(locale).then(show, show)
  }, [])
  return (
    <KitProvider>
      <main className={styles.page}>
        <Placeholder
          icon={<IconAlertTriangle />}
          text={messages[text]}
          isLoading={!onRetry}
          action={onRetry && <Button variant="main" label={messages['start.retry']} onTap={onRetry} />}
        />
      </main>
    </KitProvider>
  )
}
