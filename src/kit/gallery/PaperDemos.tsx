import { useState } from 'react'
import { Button } from '../Button'
import { SignaturePad } from '../SignaturePad'
import type { SignatureLine } from '../signatureLines'
import { Demo } from './Demo'
import styles from './Gallery.module.css'

const NOTHING_DRAWN: readonly SignatureLine[] = []

function SignatureDemo() {
  const [lines, setLines] = useState(NOTHING_DRAWN)
  const [picture, setPicture] = useState('')
  return (
    <div className={styles.stack}>
      <SignaturePad
        label="Unterschrift"
        value={lines}
        onStart={() => setPicture('')}
        onChange={(drawn, png) => {
          setLines(drawn)
          setPicture(png)
        }}
      />
      <Button
        label="Leeren"
        onTap={() => {
          setLines(NOTHING_DRAWN)
          setPicture('')
        }}
      />
      {picture && <img src={picture} alt="PNG" />}
    </div>
  )
}

export const PaperDemos = () => (
  <Demo name="SignaturePad">
    <SignatureDemo />
  </Demo>
)
