import { code128, drawingSVG } from 'bwip-js/browser'
import { useMemo } from 'react'
import styles from './Barcode.module.css'

function draw(text: string): string | undefined {
  try {
    return code128({ bcid: 'code128', text, height: 24, paddingwidth: 6 }, drawingSVG())
  } catch {
    // Not every sign can be told in bars.
    return undefined
  }
}

/** For the scanner at the gate, and below it in words. */
export function Barcode({ value }: { readonly value: string }) {
  const svg = useMemo(() => draw(value), [value])
  return (
    <figure className={styles.barcode}>
      {svg && <img src={`data:image/svg+xml,${encodeURIComponent(svg)}`} alt="" />}
      <figcaption>{value}</figcaption>
    </figure>
  )
}
