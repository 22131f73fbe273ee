import { timeText } from '../platform/clock'
import { isConflictError, prospectOf } from '../server/apiError'
import type { Id } from '../server/records'
import { createReducer, replaceOn } from '../store/reducer'
import {
  APPROVE_REQUEST_APPROVAL,
  CHECK_PAUSED_REQUESTS,
  CONFIRM_OFFLINE_APPROVAL,
  CONFIRM_VALID_TOKEN,
  PLANNED_ENDINGS,
  REMOVED_ENDINGS,
  REQUEST_APPROVAL,
} from './actions'
import { type Decision, type Ending, getTimePassed } from './endings'

type Endings = readonly Ending[]

/** What was decided stays decided: a later answer, or the same once more, changes nothing. */
const decide =
  (kind: Decision['kind'], isMeant: (ending: Ending) => boolean = () => true, token?: string) =>
  (endings: Endings, at = 0): Endings =>
    endings.map(ending =>
      ending.decision || !isMeant(ending)
        ? ending
        : { ...ending, decision: { kind, time: timeText(at), ...(token && { token }) } },
    )

const isAbout = (requestId: Id) => (ending: Ending) => ending.requestId === requestId

/** Takes the manager's answer to a request. Any word that is no yes, nor tells to wait, is a no. */
function takeAnswer(endings: Endings, requestId: Id, status = '', at = 0): Endings {
  const isPaused = status === 'PAUSED'
  if (!isPaused && status !== 'PENDING') {
    return decide(status.includes('APPROVED') ? 'APPROVED' : 'REFUSED', isAbout(requestId))(endings, at)
  }
  return endings.map(ending =>
    ending.requestId !== requestId || ending.waiting.isPaused === isPaused
      ? ending
      : { ...ending, waiting: { timePassed: getTimePassed(ending, at), since: at, isPaused } },
  )
}

export const endingsReducer = createReducer<Endings>(
  [],
  // Of two answers about the same stop the first one counts.
  replaceOn(PLANNED_ENDINGS, (endings, planned, { at = 0 }) => {
    const known = new Set(endings.flatMap(({ stopKeys }) => stopKeys))
    const waiting = { timePassed: 0, since: at, isPaused: false }
    const added = planned.filter(({ stopKeys }) => !stopKeys.some(key => known.has(key)))
    return [...endings, ...added.map(ending => ({ ...ending, waiting }))]
  }),
  replaceOn(REMOVED_ENDINGS, (endings, ids) => endings.filter(({ id }) => !ids.includes(id))),

  replaceOn(REQUEST_APPROVAL.SUCCEEDED, (endings, { args, data }, { at = 0 }) => {
    const { id, timePassed, resumeDate } = data ?? {}
    if (id === undefined) return endings
    const running = resumeDate ? Math.max(0, at - Date.parse(resumeDate)) : 0
    return endings.map(ending => {
      if (ending.id !== args.endingId) return ending
      // The server's clock may be behind the phone's: nobody has waited since before the request.
      const passed = timePassed || Math.min(running, getTimePassed(ending, at))
      return { ...ending, requestId: id, waiting: { timePassed: passed, since: at, isPaused: false } }
    })
  }),
  replaceOn(REQUEST_APPROVAL.FAILED, (endings, { args, error }, { at }) => {
    // As long as the server can't be reached, nobody has refused anything.
    if (prospectOf(error) === 'again') return endings
    const kind = isConflictError(error) ? 'APPROVED' : 'FAILED'
    return decide(kind, ({ id }) => id === args.endingId)(endings, at)
  }),
  replaceOn(CHECK_PAUSED_REQUESTS.SUCCEEDED, (endings, { args, data }, { at }) =>
    takeAnswer(endings, args.requestId, [data].flat()[0]?.status, at),
  ),
  replaceOn(CHECK_PAUSED_REQUESTS.FAILED, (endings, { args, error }, { at }) =>
    isConflictError(error) ? decide('APPROVED', isAbout(args.requestId))(endings, at) : endings,
  ),
  replaceOn(APPROVE_REQUEST_APPROVAL.SUCCEEDED, (endings, { args }, { at }) =>
    decide('APPROVED', isAbout(args.requestId))(endings, at),
  ),
  // After a conflict a manager has answered: what, has still to be asked.
  replaceOn(APPROVE_REQUEST_APPROVAL.FAILED, (endings, { args, error }, { at }) =>
    isConflictError(error) ? endings : decide('OFFLINE_APPROVED', isAbout(args.requestId))(endings, at),
  ),
  replaceOn(CONFIRM_OFFLINE_APPROVAL, (endings, _, { at }) => decide('OFFLINE_APPROVED')(endings, at)),
  replaceOn(CONFIRM_VALID_TOKEN, (endings, { token }, { at }) =>
    decide('TOKEN_APPROVED', undefined, token)(endings, at),
  ),
)
