import { type Case, createReducer, replaceOn } from '../../store/reducer'
import { INFORM_NEXT_STOP, SEND_STOPS_TO_REORDER } from '../actions'
import { loadCases, overtakeLoads } from './load'
import { lookupCases } from './lookups'
import { orderCases, quantityCase } from './orders'
import { phoneRecordCases } from './phoneRecords'
import { initialState, type RouteEntitiesState } from './state'
import { eventCases } from './stopEvents'

/** The driver's own work: a load that is under way doesn't know it. */
const byDriver = (cases: readonly Case<RouteEntitiesState>[]): Case<RouteEntitiesState>[] =>
  cases.map(({ types, step }) => ({
    types,
    step: (before, action) => {
      const after = step(before, action)
      return after.entities === before.entities ? after : overtakeLoads(after)
    },
  }))

const countUnsentSequences = (change: 1 | -1) => (state: RouteEntitiesState) => ({
  ...state,
  unsentSequences: Math.max(0, state.unsentSequences + change),
})

export const entitiesReducer = createReducer(
  initialState,
  loadCases,
  byDriver([...eventCases, ...phoneRecordCases, ...orderCases]),
  quantityCase,
  lookupCases,
  replaceOn([INFORM_NEXT_STOP.QUEUED, SEND_STOPS_TO_REORDER.QUEUED], countUnsentSequences(1)),
  replaceOn(
    [
      INFORM_NEXT_STOP.SUCCEEDED,
      INFORM_NEXT_STOP.DEQUEUED,
      SEND_STOPS_TO_REORDER.SUCCEEDED,
      SEND_STOPS_TO_REORDER.DEQUEUED,
    ],
    countUnsentSequences(-1),
  ),
)
