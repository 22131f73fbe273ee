import { useEffect, useRef } from 'react'
import type { FormHandle } from '../../kit/useFormHandle'

/**
 * Gives the form to those who may have something for it. That's done once: a driver who comes back to the page
 * finds it as it was.
 */
export function useHandOver(form: FormHandle, receive: (form: FormHandle) => void) {
  const isDone = useRef(false)
  useEffect(() => {
    if (isDone.current) return
    isDone.current = true
    receive(form)
  }, [form, receive])
}
