import type { FieldValues, Path, UseFormReturn } from 'react-hook-form'

/** For the enter key: leads to the first field that's still empty, and submits once there is none. */
export const submitWhenFilled =
  <Values extends FieldValues>(form: UseFormReturn<Values>, submit: () => void) =>
  () => {
    const empty = Object.entries(form.getValues()).find(([, value]) => !value)
    if (empty) form.setFocus(empty[0] as Path<Values>)
    else submit()
  }
