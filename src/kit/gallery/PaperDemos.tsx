import IconMail from '@tabler/icons-react/icons/IconMail'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useState } from 'react'
import { ActionBar } from '../ActionBar'
import { Badge } from '../Badge'
import { Button } from '../Button'
import { Card, Cards } from '../Card'
import { DateRangeFilter } from '../DateRangeFilter'
import { DocumentFrame } from '../DocumentFrame'
import type { DateRange } from '../dateRanges'
import { ListRow } from '../ListRow'
import { SignaturePad } from '../SignaturePad'
import type { SignatureLine } from '../signatureLines'
import { Demo, doNothing } from './Demo'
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

const ROWS = [
  ['Mineralwasser mit Kohlensäure', '12 × 4,80 €', '57,60 €'],
  ['Apfelschorle', '3 × 6,20 €', '18,60 €'],
]

/** With what must not happen: scripts, pictures from outside, forms. */
const INVOICE = `
  <style>table { width: 100%; border-collapse: collapse } td { padding: 4px; border-top: 1px solid #999 }</style>
  <h2>Rechnung 00001</h2>
  <p onclick="top.hacked = 1">Getränkemarkt <script>top.hacked = 1</script> Süd</p>
  <img src="https://example.test/pixel.png" onerror="top.hacked = 1">
  <a href="https://example.test">Mehr</a>
  <table>${ROWS.map(cells => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`).join('')}</table>`

const WIDE_PAGE = `<div style="width: 794px; border: 1px solid">${INVOICE}</div>`

const DocumentDemo = ({ number, html }: { readonly number: string; readonly html: string }) => (
  <Card title={`Rechnung ${number}`} aside={<Badge tone="warning">Nicht gedruckt</Badge>} isFlush>
    <DocumentFrame title={number} html={html} />
    <ActionBar
      actions={[
        { key: 'print', icon: <IconPrinter />, label: 'Drucken', onTap: doNothing },
        { key: 'mail', icon: <IconMail />, label: 'Per E-Mail senden', onTap: doNothing },
      ]}
    />
  </Card>
)

const RANGES = ['Gestern', 'Diese Woche', 'Diesen Monat', 'Letzte Woche', 'Letzten Monat', 'Zeitraum']

function DateRangeDemo() {
  const [isOpen, setIsOpen] = useState(true)
  const [option, setOption] = useState<number>()
  const [range, setRange] = useState<DateRange>(['2026-12-17', '2026-12-23'])
  return (
    <>
      <DateRangeFilter
        locale="de"
        today={Date.now()}
        labels={RANGES}
        option={option}
        range={range}
        onOption={setOption}
        onRange={setRange}
        isOpen={isOpen}
        onToggle={() => setIsOpen(!isOpen)}
      />
      <ListRow title="Mi., 23. Dez." subtitle="4 Ereignisse" isExpanded={false} onTap={doNothing} />
    </>
  )
}

export const PaperDemos = () => (
  <>
    <Demo name="SignaturePad">
      <SignatureDemo />
    </Demo>
    <Demo name="DocumentFrame">
      <Cards>
        <DocumentDemo number="00001" html={INVOICE} />
        <DocumentDemo number="00002" html={WIDE_PAGE} />
      </Cards>
    </Demo>
    <Demo name="DateRangeFilter">
      <DateRangeDemo />
    </Demo>
  </>
)
