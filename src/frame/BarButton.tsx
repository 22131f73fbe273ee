import { Button, type ButtonProps } from '../kit/Button'

/** Stands beside a page's main action. */
export const BarButton = (props: ButtonProps) => <Button variant="flat" {...props} />
