/*
 * Draws a warning with a single button in place of content that failed, and hands the tap to
 * `onRetry`. `Failure` is the bare message; `BrokenPage` puts it into the page frame.
 */
import IconAlertTriangle from '@tabler/icons-react/icons/IconAlertTriangle'
import { useIntl } from 'react-intl'
import { Button } from '../kit/Button'
import { Placeholder } from '../kit/Placeholder'
import { PageWithToolbars } from './PageWithToolbars'

interface FailureProps {
  /**
   * Has to clear the failure, as `retry` of `ErrorBoundary` does: nothing here hides the message.
   */
  readonly onRetry: () => void
}

export function Failure({ onRetry }: FailureProps) {
  const { formatMessage } = useIntl()
  return (
    <Placeholder
      icon={<IconAlertTriangle />}
      text={formatMessage({ id: 'error.id.unknown' })}
      action={<Button variant="main" label={formatMessage({ id: 'general.button.ok' })} onTap={onRetry} />}
    />
  )
}

/** In place of a page that failed: the frame still leads out of it. */
export const BrokenPage = (failure: FailureProps) => (
  <PageWithToolbars>
    <Failure {...failure} />
  </PageWithToolbars>
)
