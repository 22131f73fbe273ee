import IconPackage from '@tabler/icons-react/icons/IconPackage'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import IconX from '@tabler/icons-react/icons/IconX'
import { useState } from 'react'
import { Badge } from '../Badge'
import { ListHeader } from '../ListHeader'
import { ListRow } from '../ListRow'
import { Placeholder } from '../Placeholder'
import { SizeView } from '../SizeView'
import { StatusMark } from '../StatusMark'
import { StopCard } from '../StopCard'
import type { Tone } from '../tone'
import { Demo, doNothing } from './Demo'
import styles from './Gallery.module.css'

const TONES: readonly Tone[] = ['neutral', 'active', 'positive', 'warning', 'error']

function ExpandingRowDemo() {
  const [isExpanded, setIsExpanded] = useState(true)
  return (
    <ListRow
      icon={<IconPackage />}
      title="Auftrag 4711 | 1.234,50 €"
      subtitle="Verkauf - Standardauftrag"
      isExpanded={isExpanded}
      onTap={() => setIsExpanded(!isExpanded)}
      control={<StatusMark status="edited" label="4711" onTap={doNothing} />}
    >
      <ListRow
        left={<SizeView isLarge sizes={[{ unit: 'Kiste', planned: '12' }]} />}
        title="Mineralwasser mit Kohlensäure 12 × 0,7 l"
        subtitle="12 Kisten"
        control={<StatusMark status="ok" label="Mineralwasser" onTap={doNothing} />}
      />
      <ListRow
        left={<SizeView isLarge sizes={[{ unit: 'Kiste', planned: '8', actual: '6' }]} />}
        title="Apfelschorle"
        control={<StatusMark status="removed" label="Apfelschorle" onTap={doNothing} />}
        actions={[
          { key: 'edit', icon: <IconPencil />, label: 'Bearbeiten', onTap: doNothing },
          { key: 'cancel', icon: <IconX />, label: 'Stornieren', isDisabled: true, onTap: doNothing },
        ]}
      />
      <ListRow
        left={<SizeView isLarge sizes={[{ unit: 'Kiste', planned: '1200' }]} />}
        title="Leergut"
        control={<StatusMark status="open" label="Leergut" onTap={doNothing} />}
      />
    </ListRow>
  )
}

function SelectableRowDemo() {
  const [isSelected, setIsSelected] = useState(true)
  return (
    <ListRow
      icon={<IconTruck />}
      title="LKW-4711"
      subtitle="Kühlfahrzeug 12 t"
      isSelected={isSelected}
      onTap={() => setIsSelected(!isSelected)}
    />
  )
}

export const ListDemos = () => (
  <>
    <Demo name="ListRow">
      <ListHeader title="Ausrüstungsliste" columns={['Menge', 'Artikel', 'Betrag']} />
      <SelectableRowDemo />
      <ListRow icon={<IconTruck />} count={120} title="Mit Neuigkeiten" hasChevron onTap={doNothing} />
      <ListRow title="Nur Text" right="1.234,50 €" />
      <ListRow title="Gedruckt" subtitle="Nicht mehr zu ändern" isDimmed right={<Badge>Gedruckt</Badge>} />
      <ExpandingRowDemo />
    </Demo>
    <Demo name="StopCard">
      <div className={styles.stack}>
        {TONES.map((tone, index) => (
          <StopCard
            key={tone}
            number={index * 33 + 1}
            time="08:00–10:30"
            name="Gemeinschaftsverpflegungsbetrieb Süd"
            details="T-4711"
            status={{ tone, text: tone }}
          />
        ))}
      </div>
    </Demo>
    <Demo name="SizeView">
      <div className={styles.stack}>
        <SizeView
          sizes={[
            { unit: 'Kisten', planned: '12', actual: '10' },
            { unit: 'Flaschen', planned: '3' },
            { unit: <IconPackage />, actual: '2,50' },
          ]}
        />
      </div>
    </Demo>
    <Demo name="Badge">
      <div className={styles.row}>
        {TONES.map(tone => (
          <Badge key={tone} tone={tone}>
            {tone}
          </Badge>
        ))}
      </div>
    </Demo>
    <Demo name="Placeholder">
      <Placeholder isLoading text="Daten werden geladen ..." />
      <Placeholder text="Nichts gefunden" />
    </Demo>
  </>
)
