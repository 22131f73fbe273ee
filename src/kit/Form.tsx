import type { ReactNode } from 'react'
import styles from './Form.module.css'

interface FormProps {
  /** For the enter key. The button stands in the page's bottom bar. */
  readonly onSubmit: () => void
  readonly children: ReactNode
}

export const Form = ({ onSubmit, children }: FormProps) => (
  <form
    className={styles.form}
    noValidate
    onSubmit={event => {
      event.preventDefault()
      onSubmit()
    }}
  >
    {children}
    {/* Browsers submit a form of several fields on enter only when it has a button. */}
    <button type="submit" hidden />
  </form>
)
