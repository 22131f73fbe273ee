import { useRef, useState } from 'react'
import { hasPendingRequests } from '../calls/connectivity/selectors'
import type { TextKey } from '../i18n/messages'
import { Button, type ButtonProps } from '../kit/Button'
import { bind } from '../store/bind'
import { hint } from '../ui/notification/actions'
import { isNavigating } from '../ui/selectors'
import { unlessTest } from '../util/timings'
import { usePageEntry } from './PageEntry'

interface ActionButtonProps extends Omit<ButtonProps, 'explain' | 'isBusy' | 'onTap'> {
  /** Names the button on its page. */
  readonly id: string
  readonly action: () => void
  /** What a tap says, or does, about what is missing as long as the button is disabled. */
  readonly explain?: TextKey | (() => void)
  /** For what the driver waits, beside the calls to the server. */
  readonly otherProcessing?: boolean
}

/** How long a tap is seen before it acts: drawing what follows may keep the phone busy. */
const FEEDBACK_MS = unlessTest(200, 0)

/** For what a page or dialog is there to do. It's busy while the app is; only during a page transition taps are lost. */
export const ActionButton = bind(
  { hasPendingRequests, isNavigating },
  { tell: hint },
)<ActionButtonProps>(
  ({ id, action, explain, otherProcessing = false, hasPendingRequests, isNavigating, tell, ...button }) => {
    const page = usePageEntry()
    const [isTapped, setIsTapped] = useState(false)
    const feedback = useRef<ReturnType<typeof setTimeout>>(undefined)

    const onTap = () => {
      clearTimeout(feedback.current)
      setIsTapped(true)
      feedback.current = setTimeout(() => setIsTapped(false), FEEDBACK_MS)
      // Not with the button's own life: the tap counts, even if another page is on screen by then.
      if (!isNavigating) setTimeout(action, FEEDBACK_MS)
    }

    return (
      <Button
        variant="main"
        {...button}
        id={page ? `${page.component}-${id}` : id}
        isBusy={hasPendingRequests || otherProcessing || isTapped}
        explain={typeof explain === 'string' ? () => tell(explain) : explain}
        onTap={onTap}
      />
    )
  },
)
