import { type AnyQueueItem, pushItem } from '../../calls/queue/actions'
import {
  canceledReasonsActions,
  redeliveryReasonsActions,
  undeliverableReasonsActions,
} from '../../configuration/actions'
import { CANCEL_STOP, REDELIVER_STOP, UNDELIVER_STOP } from '../../route/actions'
import type { Ending } from '../../route/endings'
import type { Id, Time } from '../../server/records'
import type { Action } from '../../store/action'
import { randomText } from '../../util/randomText'

/** What the office is to hear. */
interface Report {
  readonly routeId: Id
  /** On the phone. */
  readonly stopId?: Id
  readonly stopKeys: readonly string[]
  readonly reasonId: Id
  /** Since when the driver could leave. */
  readonly time: Time
  /** From when on the customer wants the next visit. */
  readonly tw1Open?: string
}

interface EndingKind {
  readonly reasons: typeof canceledReasonsActions
  /** How the request for a manager calls the reason. */
  readonly code: 'cancelCode' | 'undeliverableCode'
  /** The driver is at the customer's. */
  readonly isVisit: boolean
  readonly write: (report: Report) => Action<AnyQueueItem>
}

const STOP_KEY_LENGTH = 30
const createStopKey = () => randomText(STOP_KEY_LENGTH)

const cancellation: EndingKind = {
  reasons: canceledReasonsActions,
  code: 'cancelCode',
  isVisit: false,
  write: ({ routeId, stopId, stopKeys, reasonId: cancelId, time: actualCancelTime }) =>
    pushItem(
      'cancelStop',
      { routeId, stopId, stopsKeys: stopKeys.map(key => ({ key })), actualCancelTime, cancelId },
      CANCEL_STOP,
    ),
}

/** The ways to end a visit without a delivery. */
export const endingKinds: Readonly<Record<Ending['action'], EndingKind>> = {
  CANCEL_ONE_STOP: cancellation,
  CANCEL_ALL_STOPS: cancellation,
  REDELIVERY_STOP: {
    reasons: redeliveryReasonsActions,
    code: 'undeliverableCode',
    isVisit: true,
    write: ({ reasonId: undeliverableCodeId, time: actualDeparture, ...report }) =>
      pushItem(
        'redeliverStop',
        { ...report, undeliverableCodeId, actualDeparture, newKeys: report.stopKeys.map(createStopKey) },
        REDELIVER_STOP,
      ),
  },
  UNDELIVERY_STOP: {
    reasons: undeliverableReasonsActions,
    code: 'undeliverableCode',
    isVisit: true,
    write: ({ reasonId: undeliverableCodeId, time: actualDeparture, routeId, stopId, stopKeys }) =>
      pushItem(
        'undeliverStop',
        { routeId, stopId, stopKeys, undeliverableCodeId, actualDeparture },
        UNDELIVER_STOP,
      ),
  },
}
