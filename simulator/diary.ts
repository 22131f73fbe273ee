import type { CallName } from './operations'
import { names, type Received, type World } from './world'

/** How the calls name the time at which something was done. */
const TIMES = [
  'actualStart',
  'actualDeparture',
  'actualArrival',
  'actualService',
  'actualCancel',
  'actualComplete',
  'endBulkArrive',
  'eventTime',
  'confirmedDate',
  'dateConsigned',
]

export interface Entry {
  readonly call: CallName
  /** When the driver did it, in ms, however much later the server heard of it. */
  readonly at?: number
  /** Keys of the stops at which it was. */
  readonly stops: readonly string[]
  readonly body: unknown
}

function timeOf(body: unknown): number | undefined {
  const { events, ...fields } = Object(body) as Record<string, unknown>
  if (Array.isArray(events)) return timeOf(events[0])
  const time = TIMES.map(name => fields[name]).find(value => typeof value === 'string')
  return time === undefined ? undefined : Date.parse(time as string)
}

const isDone = ({ isWrite, status }: Received) => isWrite && status === 200

/** What the driver did and the server took, in the order in which it came. */
export function diaryOf({ received, data }: World): readonly Entry[] {
  const keys = data.routes.flatMap(({ stops }) => stops.map(({ key }) => key))
  return received.filter(isDone).flatMap(request => {
    const { call, body } = request
    return call ? [{ call, at: timeOf(body), stops: keys.filter(key => names(request, key)), body }] : []
  })
}
