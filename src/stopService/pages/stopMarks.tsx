import IconBed from '@tabler/icons-react/icons/IconBed'
import IconBuildingWarehouse from '@tabler/icons-react/icons/IconBuildingWarehouse'
import IconCalendarRepeat from '@tabler/icons-react/icons/IconCalendarRepeat'
import IconCircleCheck from '@tabler/icons-react/icons/IconCircleCheck'
import IconCircleHalf2 from '@tabler/icons-react/icons/IconCircleHalf2'
import IconCircleX from '@tabler/icons-react/icons/IconCircleX'
import IconCoffee from '@tabler/icons-react/icons/IconCoffee'
import IconCopy from '@tabler/icons-react/icons/IconCopy'
import IconHourglass from '@tabler/icons-react/icons/IconHourglass'
import IconPackageOff from '@tabler/icons-react/icons/IconPackageOff'
import type { ReactNode } from 'react'
import type { TextKey } from '../../i18n/messages'
import type { Tone } from '../../kit/tone'
import type { Ref, Sizes } from '../../route/records'
import { isNotDelivered, isPartiallyDelivered } from '../../route/rules/deliveryOutcome'
import { getClonedStopIcon, getSpecialStopType } from '../../route/selectors'

type MarkedStop = Parameters<typeof getClonedStopIcon>[0] & Parameters<typeof getSpecialStopType>[0]

/** Pauses, nights and depots, by the names that the company's own icon font has for them. */
const SPECIAL_STOPS: Readonly<Record<string, ReactNode>> = {
  'vl-paid-break': <IconCoffee />,
  'vl-unpaid-break': <IconCoffee />,
  'vl-paid-wait': <IconHourglass />,
  'vl-unpaid-wait': <IconHourglass />,
  'vl-paid-overnight': <IconBed />,
  'vl-unpaid-overnight': <IconBed />,
  'vl-depot': <IconBuildingWarehouse />,
}

/** What is special about a stop; nothing about most. */
export const getStopMark = (stop: MarkedStop): ReactNode =>
  getClonedStopIcon(stop) ? <IconCopy /> : SPECIAL_STOPS[getSpecialStopType(stop) ?? '']

interface Outcome {
  readonly icon: ReactNode
  readonly tone: Tone
  readonly text?: TextKey
}

interface DoneStop extends Sizes {
  readonly redeliveryStop?: Ref
  readonly undeliverableCode?: Ref
  readonly cancelCode?: Ref
}

/** How a visit ended: the first that holds. */
const OUTCOMES: readonly (readonly [holds: (stop: DoneStop) => boolean, outcome: Outcome])[] = [
  [
    stop => Boolean(stop.redeliveryStop),
    { icon: <IconCalendarRepeat />, tone: 'active', text: 'status.redelivery' },
  ],
  [
    stop => Boolean(stop.undeliverableCode),
    { icon: <IconPackageOff />, tone: 'error', text: 'status.undeliverable' },
  ],
  [stop => Boolean(stop.cancelCode), { icon: <IconCircleX />, tone: 'error', text: 'status.cancelled' }],
  [
    stop => isPartiallyDelivered(stop) || isNotDelivered(stop),
    { icon: <IconCircleHalf2 />, tone: 'warning' },
  ],
]
const DELIVERED: Outcome = { icon: <IconCircleCheck />, tone: 'positive' }

export const getStopOutcome = (stop: DoneStop): Outcome =>
  OUTCOMES.find(([holds]) => holds(stop))?.[1] ?? DELIVERED
