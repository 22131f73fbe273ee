import { Button, type ButtonProps } from '../kit/Button'
import { ACTION_BUTTON_DEBOUNCE_MS } from './buttonDelays'

/** Stands beside a page's main action. */
export const BarButton = (props: ButtonProps) => (
  <Button variant="flat" debounceMs={ACTION_BUTTON_DEBOUNCE_MS} {...props} />
)
