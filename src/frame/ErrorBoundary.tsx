import { Component, type ReactNode } from 'react'
import { AppContext } from '../calls/AppContext'

interface ErrorBoundaryProps {
  /** What stands in place of the children that failed. `retry` shows them anew. */
  readonly renderFallback?: (retry: () => void) => ReactNode
  readonly onFailed?: () => void
  readonly children: ReactNode
}

/** Keeps a failure of its children, or of a selector that they read, from everything around them. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { readonly hasFailed: boolean }> {
  static override contextType = AppContext
  declare context: React.ContextType<typeof AppContext>
  static getDerivedStateFromError = () => ({ hasFailed: true })

  override state = { hasFailed: false }
  retry = () => this.setState({ hasFailed: false })

  override componentDidCatch(error: unknown, { componentStack }: React.ErrorInfo) {
    this.context?.reports.reportError({ error, componentStack })
    this.props.onFailed?.()
  }

  override render() {
    return this.state.hasFailed ? this.props.renderFallback?.(this.retry) : this.props.children
  }
}
