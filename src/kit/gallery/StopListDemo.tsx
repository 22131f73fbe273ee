import IconBuildingWarehouse from '@tabler/icons-react/icons/IconBuildingWarehouse'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCircle from '@tabler/icons-react/icons/IconCircle'
import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconNavigation from '@tabler/icons-react/icons/IconNavigation'
import IconReorder from '@tabler/icons-react/icons/IconReorder'
import { useState } from 'react'
import { Button } from '../Button'
import { ExpandingMenu } from '../ExpandingMenu'
import { Page } from '../Page'
import { PullToRefresh } from '../PullToRefresh'
import { SearchList } from '../SearchList'
import { SizeView } from '../SizeView'
import { StopCard } from '../StopCard'
import { Tabs } from '../Tabs'
import type { Tone } from '../tone'
import { doNothing } from './Demo'

interface Stop {
  readonly id: number
  readonly name: string
  readonly address: string
  readonly status?: { readonly tone: Tone; readonly text: string }
}

const NAMES = ['Padaria Central', 'Getränkemarkt Hoffmann & Söhne', 'Kiosk', 'Gemeinschaftsverpflegung Süd']
const STOPS: readonly Stop[] = Array.from({ length: 10_000 }, (_, id) => ({
  id,
  name: `${4711 + id} - ${NAMES[id % NAMES.length]}`,
  address: `Straße der Deutsch-Sowjetischen Freundschaft ${id + 1} - 10115 - Berlin`,
  status: id === 0 ? { tone: 'active', text: 'Angekommen' } : undefined,
}))

const DONE = [
  { id: 'ok', tone: 'positive', text: 'Geliefert' },
  { id: 'part', tone: 'warning', text: 'Teilweise geliefert' },
  { id: 'no', tone: 'error', text: 'Storniert' },
] as const

export function StopListDemo() {
  const [tab, setTab] = useState(0)
  const [filter, setFilter] = useState('')
  const [selected, setSelected] = useState<ReadonlySet<number>>(new Set())
  const [isRefreshing, setIsRefreshing] = useState(false)
  const toggle = (id: number) => {
    const next = new Set(selected)
    if (!next.delete(id)) next.add(id)
    setSelected(next)
  }

  const pending = (
    <SearchList
      search={{ value: filter, placeholder: 'Suchen ...', onChange: text => setFilter(text.trim()) }}
      rows={STOPS.filter(({ name }) => name.toUpperCase().includes(filter.toUpperCase()))}
      getKey={({ id }) => id}
      rowHeight={190}
      gap={8}
      emptyText="Keine Ergebnisse"
      renderRow={({ id, name, address, status }, index) => (
        <StopCard
          {...(selected.size > 0
            ? { mark: selected.has(id) ? <IconCheck /> : <IconCircle />, isSelected: selected.has(id) }
            : { number: index + 1 })}
          time="08:40"
          name={name}
          address={address}
          sizes={
            <SizeView
              sizes={[
                { unit: 'KI', planned: '12' },
                { unit: 'FL', planned: '3', actual: id ? '3' : '2' },
              ]}
            />
          }
          status={status}
          select={{ label: `${index + 1}`, onTap: () => toggle(id) }}
          onTap={doNothing}
          actions={[
            { key: 'directions', icon: <IconNavigation />, label: 'Wegbeschreibung', onTap: doNothing },
            { key: 'arrive', icon: <IconMapPinCheck />, label: 'Ankunft', onTap: doNothing },
          ]}
        />
      )}
    />
  )
  const done = (
    <SearchList
      rows={DONE}
      getKey={({ id }) => id}
      rowHeight={100}
      gap={8}
      renderRow={({ tone, text }) => (
        <StopCard
          mark={<IconCheck />}
          name="0815 - Kiosk"
          address="Hauptstraße 5"
          status={{ tone, text }}
          onTap={doNothing}
        />
      )}
    />
  )
  return (
    <Page
      title="Stoppliste"
      isConnected
      backButton={{ label: 'Back', onTap: doNothing }}
      menuButton={{ label: 'Menu', onTap: doNothing }}
      bottomBarItemsLeft={
        <ExpandingMenu
          moreLabel="Mehr"
          lessLabel="Weniger"
          isOpen={false}
          onOpen={doNothing}
          onClose={doNothing}
          buttons={[]}
        />
      }
      bottomBarItemsCenter={
        <Button variant="flat" icon={<IconReorder />} label="Neu anordnen" onTap={doNothing} />
      }
      bottomBarItemsRight={
        <Button
          variant="main"
          icon={<IconBuildingWarehouse />}
          label="Ankunft am Auslieferungslager"
          onTap={doNothing}
        />
      }
    >
      <PullToRefresh
        isRefreshing={isRefreshing}
        onRefresh={() => {
          setIsRefreshing(true)
          setTimeout(() => setIsRefreshing(false), 1500)
        }}
      >
        <Tabs
          active={tab}
          onChange={setTab}
          tabs={[
            { key: 'pending', label: 'Ausstehend (10000)', content: pending },
            { key: 'done', label: 'Erledigt (3)', content: done },
            { key: 'available', label: 'Verfügbar', content: null },
          ]}
        />
      </PullToRefresh>
    </Page>
  )
}
