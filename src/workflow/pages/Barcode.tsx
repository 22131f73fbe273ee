import JsBarcode from 'jsbarcode'
import { useMemo } from 'react'
import styles from './Barcode.module.css'

const HEIGHT = 30
/** The white that a scanner needs on either side, in widths of the thinnest bar. */
const QUIET = 10

/** Which of the places of equal width are black, as ones and zeros. */
function barsOf(text: string): string {
  // Not every sign can be told in bars.
  if (!/^[ -~]+$/.test(text)) return ''
  const drawn: { encodings?: { data: string }[] } = {}
  JsBarcode(drawn, text, { format: 'CODE128' })
  return drawn.encodings?.map(({ data }) => data).join('') ?? ''
}

/** For the scanner at the gate, and below it in words. */
export function Barcode({ value }: { readonly value: string }) {
  const bars = useMemo(() => barsOf(value), [value])
  return (
    <figure className={styles.barcode}>
      {bars && (
        <svg viewBox={`${-QUIET} 0 ${bars.length + 2 * QUIET} ${HEIGHT}`} aria-hidden="true">
          {[...bars.matchAll(/1+/g)].map(({ index, 0: bar }) => (
            <rect key={index} x={index} width={bar.length} height={HEIGHT} />
          ))}
        </svg>
      )}
      <figcaption>{value}</figcaption>
    </figure>
  )
}
