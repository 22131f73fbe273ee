import { finishAgendaItem } from '../route/actions'
import type { AgendaItem } from '../route/agenda'
import { getNextAgendaItem } from '../route/selectors'
import { send, workOff } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Flow } from '../store/steps'
import type { Routine } from '../store/watch'
import { confirmCompletion, endDuty, leaveRoute } from './end/leaveRoute'
import { askHelpersForDuty } from './load/openRoute'
import { askForDelayReason } from './routeDelay'
import { beginDriving } from './startRoute'

/**
 * How the items of the route's agenda are done. One that was cut off by the end of the app begins anew: so what it
 * must do only once is what it gives back, which is sent together with the note that it's done.
 */
const items: Readonly<Record<AgendaItem, () => Flow<Sendable | undefined | void>>> = {
  startHelpersDuty: askHelpersForDuty,
  explainLateStart: () => askForDelayReason('ROUTE_START'),
  beginDriving,
  explainLateEnd: () => askForDelayReason('ROUTE_END'),
  endDuty,
  confirmCompletion,
  leaveRoute,
}

function* work(item: AgendaItem) {
  const result = yield* items[item]()
  yield* send([result ?? [], finishAgendaItem(item)])
}

/** What comes before an item, or a route that is taken from the phone, ends it. */
const workOffAgenda = () => workOff(getNextAgendaItem, work)

export const agendaRoutine = [workOffAgenda] satisfies Routine
