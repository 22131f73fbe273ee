import { useEffect } from 'react'
import type { FieldValues, Path, PathValue, UseFormReturn } from 'react-hook-form'

/** Fills a field that's still empty once the app knows what belongs there. What is typed stays. */
export function useKnownValue<Values extends FieldValues, Name extends Path<Values>>(
  { getValues, setValue }: UseFormReturn<Values>,
  name: Name,
  known: PathValue<Values, Name>,
) {
  useEffect(() => {
    if (known && !getValues(name)) setValue(name, known)
  }, [getValues, setValue, name, known])
}
