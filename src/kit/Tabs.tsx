import { Tabs as MantineTabs } from '@mantine/core'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { findScroller } from './Scroller'
import styles from './Tabs.module.css'

interface Tab {
  readonly key: string
  readonly label: string
  readonly content: ReactNode
}

interface TabsProps {
  readonly tabs: readonly Tab[]
  /** A place among the tabs. When there are fewer now, the last one shows. */
  readonly active: number
  readonly onChange: (index: number) => void
}

/** What's behind another tab shows from its start, not from where the last one was left. */
function showFromStart(tab: HTMLElement) {
  const scroller = findScroller(tab)
  const top = tab.closest(`.${styles.root}`)?.getBoundingClientRect().top
  if (!scroller || top === undefined) return
  scroller.scrollTop += Math.min(0, top - scroller.getBoundingClientRect().top)
}

export function Tabs({ tabs, active, onChange }: TabsProps) {
  const index = Math.min(active, tabs.length - 1)
  const shown = tabs[index]
  const tab = useRef<HTMLButtonElement>(null)
  const last = useRef(index)
  useLayoutEffect(() => {
    if (tab.current && last.current !== index) showFromStart(tab.current)
    last.current = index
    const list = tab.current?.parentElement
    if (!tab.current || !list) return
    list.scrollLeft = tab.current.offsetLeft - (list.clientWidth - tab.current.clientWidth) / 2
  }, [index])
  return (
    <MantineTabs
      value={shown?.key ?? null}
      onChange={key => onChange(tabs.findIndex(one => one.key === key))}
      classNames={styles}
    >
      <MantineTabs.List>
        {tabs.map(one => (
          <MantineTabs.Tab key={one.key} value={one.key} ref={one === shown ? tab : undefined}>
            {one.label}
          </MantineTabs.Tab>
        ))}
      </MantineTabs.List>
      {shown && (
        <MantineTabs.Panel key={shown.key} value={shown.key}>
          {shown.content}
        </MantineTabs.Panel>
      )}
    </MantineTabs>
  )
}
