import { useLayoutEffect, useMemo, useRef } from 'react'
import type { FieldValues, Path, PathValue, SubmitHandler, UseFormReturn } from 'react-hook-form'

/** What others may do with the form on screen. */
export interface FormHandle {
  readonly setValue: (field: string, value: string) => void
  /** The error becomes the `type` of the field's error; the form has a text for each. */
  readonly setError: (field: string, error: string) => void
  /** Checks the form first, as a tap on its button does. */
  readonly submit: () => void
}

/** Stays the same as long as the form is there, and always submits to the latest `onSubmit`. */
export function useFormHandle<Values extends FieldValues>(
  { setValue, setError, handleSubmit }: UseFormReturn<Values>,
  onSubmit: SubmitHandler<Values>,
): FormHandle {
  const latest = useRef(onSubmit)
  useLayoutEffect(() => {
    latest.current = onSubmit
  })
  return useMemo(
    () => ({
      setValue: (field, value) =>
        setValue(field as Path<Values>, value as PathValue<Values, Path<Values>>, {
          shouldDirty: true,
          shouldValidate: true,
        }),
      setError: (field, error) => setError(field as Path<Values>, { type: error }),
      submit: () => void handleSubmit(values => latest.current(values))(),
    }),
    [setValue, setError, handleSubmit],
  )
}
