import type { Ref, Time } from '../../server/records'

/** A stop, or another driver's visit to its location. */
interface Visit {
  readonly cancelCode?: Ref
  readonly undeliverableCode?: Ref
  readonly redeliveryStop?: Ref
  readonly actualArrival?: Time
  readonly actualDeparture?: Time
  readonly actualCancel?: Time
  readonly projectedArrival?: Time
  readonly plannedArrival?: Time
}

/** The first whose field is set counts. */
const STATUSES = [
  { field: 'cancelCode', status: 'Canceled', statusLabel: 'status.cancelled' },
  { field: 'undeliverableCode', status: 'Undeliverable', statusLabel: 'status.undeliverable' },
  { field: 'actualDeparture', status: 'Departed', statusLabel: 'status.departed' },
  { field: 'actualArrival', status: 'Arrived', statusLabel: 'status.arrived' },
] as const
const PROJECTED = { status: 'Projected', statusLabel: 'status.projected' } as const

/** `time` is that of the latest thing known of the visit; empty when there's none. */
export function getStopStatusInfo(visit: Visit) {
  const { status, statusLabel } = STATUSES.find(({ field }) => visit[field]) ?? PROJECTED
  const time =
    visit.actualDeparture ??
    visit.actualCancel ??
    visit.actualArrival ??
    visit.projectedArrival ??
    visit.plannedArrival ??
    ''
  return { status, statusLabel, time }
}

export const isStopPending = (stop: Visit | undefined): boolean =>
  Boolean(stop && !stop.actualDeparture && !stop.cancelCode)

export const isStopInProgress = (stop: Visit | undefined): boolean =>
  isStopPending(stop) && Boolean(stop?.actualArrival)

/** Nothing was delivered there. */
export const isGivenUp = (stop: Visit | undefined): boolean =>
  Boolean(stop?.cancelCode || stop?.undeliverableCode || stop?.redeliveryStop)
