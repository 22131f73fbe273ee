import type { DateRange } from '../kit/dateRanges'
import { createAnswers, createCallSet } from '../server/callSet'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import { type ActionType, action } from '../store/action'
import { createRequestActionSet } from '../store/requestActionSet'
import type { UsedSequences } from './invoiceSequence'

const answers = createAnswers('driver')
const answersHosEvent = (name: string) => createCallSet<'sendHosEvent'>('driver', name)

export const FETCH_DRIVER = answers<
  'FETCH_DRIVER',
  {
    /** Numbers of invoices that were used up on this phone, and of which the server may not have heard. */
    readonly unsentSequences?: UsedSequences
  }
>('FETCH_DRIVER')
export const FETCH_DRIVER_STATUS = answers<
  'FETCH_DRIVER_STATUS',
  {
    /** When the first event happened that the server may not have heard of: what the phone knows since then holds. */
    readonly unsentSince?: Time
  }
>('FETCH_DRIVER_STATUS')
/** The same of a helper, whose hours may have begun or ended on another phone. */
export const FETCH_HELPER_STATUS = createCallSet<
  'fetchDriverStatus',
  { readonly unsentSince: Time; readonly login?: string }
>('driver', 'FETCH_HELPER_STATUS')
/** The day's events, for the start of a duty that this phone hasn't seen. */
export const FETCH_DUTY_START = createCallSet<'fetchHosSummary'>('driver', 'FETCH_DUTY_START')
export const FETCH_DRIVER_LOCATION_BY_KEY = answers('FETCH_DRIVER_LOCATION_BY_KEY')
export const FETCH_HOS_SUMMARY = answers('FETCH_HOS_SUMMARY')
export const FETCH_MILEAGE_REPORT = answers('FETCH_MILEAGE_REPORT')
export const ASSIGN_DRIVER = answers('ASSIGN_DRIVER')
/** Their texts say where they once stood: they never change. */
const answersOfEntities = createAnswers('entities')
export const ASSIGN_HELPER = answersOfEntities<'ASSIGN_HELPER', { readonly login?: string }>('ASSIGN_HELPER')
export const UNASSIGN_HELPER = answersOfEntities<'UNASSIGN_HELPER', { readonly helperId: Id }>(
  'UNASSIGN_HELPER',
)
export const UPDATE_DRIVER_SEQUENCE = answers('UPDATE_DRIVER_SEQUENCE')
/** Answers the copy of the driver for the phone's own parts. */
export const STORE_DRIVER = createRequestActionSet<unknown, unknown>('driver', 'STORE_DRIVER')

export const START_DUTY = answers<
  'START_DUTY',
  {
    /** Sent at once, because the helper's assignment waits for it. */
    readonly startDutySync?: boolean
    readonly isHelper?: boolean
  }
>('START_DUTY')
export const END_DUTY = answers('END_DUTY')
/** Begins driving or waiting. */
export const START_HOS = answersHosEvent('START_HOS')
export const END_HOS = answersHosEvent('END_HOS')
export const START_LUNCH = answersHosEvent('START_LUNCH')
export const END_LUNCH = answersHosEvent('END_LUNCH')
export const START_BREAK = answersHosEvent('START_BREAK')
export const END_BREAK = answersHosEvent('END_BREAK')
/** An event counts when it's queued, and only then: it may be sent again and again, long after newer ones. */
export const HOS_EVENTS = [
  START_DUTY.QUEUED,
  END_DUTY.QUEUED,
  START_HOS.QUEUED,
  END_HOS.QUEUED,
  START_LUNCH.QUEUED,
  END_LUNCH.QUEUED,
  START_BREAK.QUEUED,
  END_BREAK.QUEUED,
] as const
/** Where an event happened. */
export const SEND_GEOLOCATION = answers('SEND_GEOLOCATION')

export const RESET_DRIVER_REDUCER_STATE = 'driver/RESET_DRIVER_REDUCER_STATE' as ActionType
export const resetDriverReducerState = action(RESET_DRIVER_REDUCER_STATE)

/** Only on the phone. */
export const CHANGE_STATUS = 'driver/CHANGE_STATUS' as ActionType<HosEventType>
export const changeDriverStatus = action(CHANGE_STATUS)

/** The event follows when the countdown ends. */
export const ANNOUNCE_HOS_EVENT = 'driver/ANNOUNCE_HOS_EVENT' as ActionType<{
  readonly hosEvent: HosEventType
  readonly makeHosForDriverAndHelpers: boolean
}>
export const announceHosEvent = action(
  ANNOUNCE_HOS_EVENT,
  (hosEvent: HosEventType, makeHosForDriverAndHelpers: boolean = true) => ({
    hosEvent,
    makeHosForDriverAndHelpers,
  }),
)
export const SUBMIT_HOS_COUNTDOWN_EVENT = 'driver/SUBMIT_HOS_COUNTDOWN_EVENT' as ActionType
export const submitHosCountdownEvent = action(SUBMIT_HOS_COUNTDOWN_EVENT)

interface HelperLogin {
  readonly helperId: Id
  readonly helperLogin: string
}
const helper = (helperId: Id, helperLogin: string) => ({ helperId, helperLogin })
export const ANNOUNCE_ASSIGN_HELPER = 'driver/ANNOUNCE_ASSIGN_HELPER' as ActionType<HelperLogin>
export const announceAssignHelper = action(ANNOUNCE_ASSIGN_HELPER, helper)
export const ANNOUNCE_UNASSIGN_HELPER = 'driver/ANNOUNCE_UNASSIGN_HELPER' as ActionType<HelperLogin>
export const announceUnassignHelper = action(ANNOUNCE_UNASSIGN_HELPER, helper)

interface PeriodOption {
  readonly index: number
  readonly option: string
}
const periodOption = (index: number, option: string) => ({ index, option })
export const SELECT_HOS_SUMMARY_OPTION = 'driver/SELECT_HOS_SUMMARY_OPTION' as ActionType<PeriodOption>
export const selectHosSummaryOption = action(SELECT_HOS_SUMMARY_OPTION, periodOption)
export const SELECT_MILEAGE_REPORT_OPTION = 'driver/SELECT_MILEAGE_REPORT_OPTION' as ActionType<PeriodOption>
export const selectMileageReportOption = action(SELECT_MILEAGE_REPORT_OPTION, periodOption)

export const SELECT_HOS_SUMMARY_RANGE = 'driver/SELECT_HOS_SUMMARY_RANGE' as ActionType<DateRange>
export const selectHosSummaryRange = action(SELECT_HOS_SUMMARY_RANGE)
export const SELECT_MILEAGE_REPORT_RANGE = 'driver/SELECT_MILEAGE_REPORT_RANGE' as ActionType<DateRange>
export const selectMileageReportRange = action(SELECT_MILEAGE_REPORT_RANGE)
