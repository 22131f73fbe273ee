import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { useIntl } from 'react-intl'
import { Placeholder } from '../kit/Placeholder'
import styles from './defer.module.css'
import { PageWithToolbars } from './PageWithToolbars'

/** A component whose code is loaded when it's first shown, or before: then it's there at once. */
export type Deferred = ComponentType & { readonly load: () => Promise<void> }

/** React's own `lazy` would keep showing what stands in for the component for at least 0.3 seconds. */
const defer =
  (meanwhile: ReactNode) =>
  (loadComponent: () => Promise<ComponentType>): Deferred => {
    const code: Code = {
      load: async () => {
        code.component ??= await loadComponent()
      },
    }
    return Object.assign(() => <OnceLoaded code={code} meanwhile={meanwhile} />, { load: code.load })
  }

interface Code {
  readonly load: () => Promise<void>
  component?: ComponentType
}

function OnceLoaded({ code, meanwhile }: { readonly code: Code; readonly meanwhile: ReactNode }) {
  const [Component, setComponent] = useState(() => code.component)
  const [error, setError] = useState<unknown>()
  useEffect(() => {
    code.load().then(() => setComponent(() => code.component), setError)
  }, [code])
  if (error) throw error
  return Component ? <Component /> : meanwhile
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

export const deferPage = defer(<LoadingPage />)
export const deferDialog = defer(undefined)
