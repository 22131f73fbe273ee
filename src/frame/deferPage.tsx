import { type ComponentType, useEffect, useState } from 'react'
import { useIntl } from 'react-intl'
import { Placeholder } from '../kit/Placeholder'
import styles from './deferPage.module.css'
import { PageWithToolbars } from './PageWithToolbars'

/** A page whose code is loaded when it's first shown, or before: then it's there at once. */
export type DeferredPage = ComponentType & { readonly load: () => Promise<void> }

/** React's own `lazy` would keep showing what stands in for the page for at least 0.3 seconds. */
export function deferPage(loadPage: () => Promise<ComponentType>): DeferredPage {
  const code: Code = {
    load: async () => {
      code.page ??= await loadPage()
    },
  }
  return Object.assign(() => <PageOnceLoaded code={code} />, { load: code.load })
}

interface Code {
  readonly load: () => Promise<void>
  page?: ComponentType
}

function PageOnceLoaded({ code }: { readonly code: Code }) {
  const [Page, setPage] = useState(() => code.page)
  const [error, setError] = useState<unknown>()
  useEffect(() => {
    code.load().then(() => setPage(() => code.page), setError)
  }, [code])
  if (error) throw error
  return Page ? <Page /> : <LoadingPage />
}

function LoadingPage() {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars title="">
      <div className={styles.late}>
        <Placeholder isLoading text={formatMessage({ id: 'driver.loading.data' })} />
      </div>
    </PageWithToolbars>
  )
}
