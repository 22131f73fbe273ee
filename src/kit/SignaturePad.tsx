import { useEffect, useEffectEvent, useId, useRef } from 'react'
import styles from './SignaturePad.module.css'
import { drawPicture, openSignatureCanvas } from './signatureCanvas'
import type { SignatureLine } from './signatureLines'

interface SignaturePadProps {
  readonly label: string
  /** What was drawn. An empty list empties the pad. */
  readonly value: readonly SignatureLine[]
  /** After each touch, with the whole drawing: its lines, and a PNG without the space around it, as a data URL. */
  readonly onChange: (lines: readonly SignatureLine[], picture: string) => void
  /** The finger touches the pad. */
  readonly onStart?: () => void
}

export function SignaturePad({ label, value, onChange, onStart }: SignaturePadProps) {
  const id = useId()
  const element = useRef<HTMLCanvasElement>(null)
  const canvas = useRef<ReturnType<typeof openSignatureCanvas>>(undefined)
  const start = useEffectEvent(() => onStart?.())
  const add = useEffectEvent((line: SignatureLine) => {
    const lines = [...value, line]
    onChange(lines, drawPicture(lines))
  })

  useEffect(() => {
    if (!element.current) return
    const opened = openSignatureCanvas(element.current, { onStart: () => start(), onLine: line => add(line) })
    canvas.current = opened
    return opened.close
  }, [])
  useEffect(() => canvas.current?.show(value), [value])

  return (
    <div>
      <p id={id} className={styles.label}>
        {label}
      </p>
      <div className={styles.pad}>
        <canvas ref={element} className={styles.canvas} role="img" aria-labelledby={id} />
      </div>
    </div>
  )
}
