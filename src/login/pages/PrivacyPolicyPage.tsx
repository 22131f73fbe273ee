import { useState } from 'react'
import { useIntl } from 'react-intl'
import { useApp } from '../../calls/AppContext'
import { isNetworkOn } from '../../calls/connectivity/selectors'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { languageOf } from '../../i18n/base'
import { getLocale } from '../../i18n/selectors'
import { Placeholder } from '../../kit/Placeholder'
import { bind } from '../../store/bind'
import styles from './PrivacyPolicyPage.module.css'

const ENGLISH = 'en/privacy-policy'
const paths: Readonly<Record<string, string>> = {
  es: 'es/politica-de-privacidad',
  pt: 'pt/politica-privacidade',
}

/** The maker's own page about it. */
export const PrivacyPolicyPage = bind({ locale: getLocale, isNetworkOn })(({ locale, isNetworkOn }) => {
  const { formatMessage } = useIntl()
  const { publicWebAddress } = useApp().build
  const [isLoaded, setIsLoaded] = useState(false)
  const title = formatMessage({ id: 'privacy.policy' })
  return (
    <PageWithToolbars title={title}>
      {!isNetworkOn && <Placeholder text={formatMessage({ id: 'loader.server.unreachable' })} />}
      {isNetworkOn && !isLoaded && (
        <Placeholder isLoading text={formatMessage({ id: 'driver.loading.data' })} />
      )}
      {isNetworkOn && (
        <iframe
          className={styles.policy}
          hidden={!isLoaded}
          title={title}
          src={`${publicWebAddress}/${paths[languageOf(locale)] ?? ENGLISH}`}
          // It can't lead the app away from its own pages.
          sandbox="allow-scripts allow-same-origin"
          onLoad={() => setIsLoaded(true)}
        />
      )}
    </PageWithToolbars>
  )
})
