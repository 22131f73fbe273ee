import { lazy, Suspense } from 'react'
import { useIntl } from 'react-intl'
import { ErrorBoundary } from '../../../frame/ErrorBoundary'
import { Placeholder } from '../../../kit/Placeholder'
import type { StopMapProps } from './StopMap'

const StopMap = lazy(() => import('./StopMap'))

/** A map whose code is loaded when it's first needed. A page is of use without it. */
export function LazyMap(map: StopMapProps) {
  const { formatMessage } = useIntl()
  return (
    <ErrorBoundary>
      <Suspense fallback={<Placeholder isLoading text={formatMessage({ id: 'driver.loading.data' })} />}>
        <StopMap {...map} />
      </Suspense>
    </ErrorBoundary>
  )
}
