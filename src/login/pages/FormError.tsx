import IconAlertCircle from '@tabler/icons-react/icons/IconAlertCircle'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../i18n/messages'
import styles from './FormError.module.css'

const showWhole = (line: HTMLElement | null) => {
  line?.scrollIntoView({ block: 'nearest' })
}

/** What is wrong with the form as a whole. The key may be one that the server has named. */
export function FormError({ textKey }: { readonly textKey?: string }) {
  const { formatMessage } = useIntl()
  if (!textKey) return null
  return (
    <p ref={showWhole} className={styles.error} role="alert">
      <IconAlertCircle aria-hidden />
      {formatMessage({ id: textKey as TextKey })}
    </p>
  )
}
