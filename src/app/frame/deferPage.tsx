import { type ComponentType, useEffect, useState } from 'react'
import { useIntl } from 'react-intl'
import { Placeholder } from '../../kit/Placeholder'
import styles from './deferPage.module.css'
import { PageWithToolbars } from './PageWithToolbars'

type LoadPage = () => Promise<ComponentType>

/** A page whose code is loaded when it's first shown. */
export const deferPage =
  (load: LoadPage): ComponentType =>
  () => <DeferredPage load={load} />

const loadedPages = new Map<LoadPage, ComponentType>()

/** React's own `lazy` would keep showing what stands in for the page for at least 0.3 seconds. */
function DeferredPage({ load }: { readonly load: LoadPage }) {
  const [Page, setPage] = useState(() => loadedPages.get(load))
  const [error, setError] = useState<unknown>()
  useEffect(() => {
    load()
      .then(page => {
        loadedPages.set(load, page)
        setPage(() => page)
      })
      .catch(setError)
  }, [load])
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
