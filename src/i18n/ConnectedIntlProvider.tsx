import { type ReactNode, useEffect, useRef } from 'react'
import { IntlProvider } from 'react-intl'
import { bind } from '../store/bind'
import { getI18n, isLanguageShown } from './selectors'

/**
 * Gives the texts of the driver's language to everything below it. At the start it waits for them, later the texts
 * of the old language stay until those of the new one are here.
 */
export const ConnectedIntlProvider = bind({ i18n: getI18n, isLanguageShown })<{
  readonly children: ReactNode
}>(({ i18n, isLanguageShown, children }) => {
  const wasShown = useRef(false)
  wasShown.current ||= isLanguageShown
  const { locale } = i18n
  useEffect(() => {
    // By this the browser knows where long words may be broken.
    document.documentElement.lang = locale
  }, [locale])
  if (!wasShown.current) return null
  return (
    <IntlProvider {...i18n} defaultLocale="en">
      {children}
    </IntlProvider>
  )
})
