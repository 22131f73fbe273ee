import type { ApprovalRequest } from '../server/operations/approval'
import type { Id, Time } from '../server/records'

/** What the driver wants: a visit, or several, that aren't to end with a delivery. */
export interface PlannedEnding {
  readonly id: string
  readonly action: ApprovalRequest['action']
  readonly reasonId: Id
  readonly stopKeys: readonly string[]
  /** How long a manager has for an answer, in seconds. After that the driver decides. */
  readonly waitingTime: number
  /** Without one, a manager has still to be asked, or to answer. */
  readonly decision?: Decision
}

/** Lasts from the driver's reason to the write that tells the office. */
export interface Ending extends PlannedEnding {
  /** The server's, once it has heard of the request. */
  readonly requestId?: Id
  readonly waiting: {
    /** How long the driver had waited at `since`, both in ms. */
    readonly timePassed: number
    readonly since: number
    /** A manager looks into it. The time stands still, as long as the answer can come. */
    readonly isPaused: boolean
  }
}

export interface Decision {
  /** Nobody had to be asked · a manager's answer · no manager could be asked · what was agreed without a network. */
  readonly kind: 'FREE' | 'APPROVED' | 'REFUSED' | 'FAILED' | 'TOKEN_APPROVED' | 'OFFLINE_APPROVED'
  /** From then on the driver could leave. */
  readonly time: Time
  /** The code that allowed it. */
  readonly token?: string
}

export const getTimePassed = (
  { waiting: { timePassed, since, isPaused } }: Ending,
  now: number,
  isConnected = true,
): number => (isPaused && isConnected ? timePassed : timePassed + Math.max(0, now - since))

/** In seconds. What the server hasn't heard of yet hasn't begun, unless nobody can reach it. */
export const getTimeLeft = (ending: Ending, now: number, isConnected: boolean): number =>
  isConnected && ending.requestId === undefined
    ? ending.waitingTime
    : Math.max(0, Math.ceil(ending.waitingTime - getTimePassed(ending, now, isConnected) / 1000))
