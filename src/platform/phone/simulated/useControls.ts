import { useEffect, useState } from 'react'
import type { PhoneControls } from './controls'

/** Something of a simulated phone, as it is now. */
export function useControls<Value>(controls: PhoneControls, read: (controls: PhoneControls) => Value): Value {
  const [, setChanges] = useState(0)
  useEffect(() => controls.subscribe(() => setChanges(changes => changes + 1)), [controls])
  return read(controls)
}
