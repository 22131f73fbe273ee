import { requestApiCall } from '../calls/connectivity/actions'
import { HOS_EVENTS } from '../driver/actions'
import type { ScannedCode } from '../platform/phone/calls'
import {
  ARRIVE_DESTINATION,
  ARRIVE_STOP,
  CANCEL_STOP,
  COMPLETE_ROUTE,
  DEPART_ORIGIN,
  DEPART_STOP,
  FETCH_ROUTE_DETAILS,
  REDELIVER_STOP,
  START_ROUTE,
  START_SERVICE,
  UNDELIVER_STOP,
} from '../route/actions'
import { getLoadOutcome } from '../route/selectors'
import { surveyTriggerForEvent } from '../server/surveyTriggers'
import { isLoggedIn } from '../session/security/selectors'
import type { Action } from '../store/action'
import { read, send, until, wait } from '../store/effects'
import type { Now, RootState } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import { popNavigation, pushNavigation } from '../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { isNavigating, isOnPage, isPageOpen } from '../ui/selectors'
import { unlessTest } from '../util/timings'
import { changeAnswerValue, FETCH_ROUTE_SURVEYS, READ_QUESTION_QR_CODE, requestSurveyCall } from './actions'
import { ALL_SURVEY_TYPES } from './constants'
import { readAnswer } from './engine'
import { pictureRoutine } from './pictures'
import { getQuestionToShow, getSurveyTriggers, hasOpenSurvey } from './selectors'

/** Time for the page changes that belong to the event itself. */
const SETTLING_MS = unlessTest(400, 0)

/** Hours and stops at the tap. */
const queuedEvents = [
  ...HOS_EVENTS,
  ARRIVE_STOP.QUEUED,
  DEPART_STOP.QUEUED,
  START_SERVICE.QUEUED,
  CANCEL_STOP.QUEUED,
  UNDELIVER_STOP.QUEUED,
  REDELIVER_STOP.QUEUED,
] as const

/** The route's once the office has accepted them. */
const acceptedEvents = [
  [START_ROUTE.SUCCEEDED, 'startRoute'],
  [DEPART_ORIGIN.SUCCEEDED, 'departOrigin'],
  [ARRIVE_DESTINATION.SUCCEEDED, 'arriveDestination'],
  [COMPLETE_ROUTE.SUCCEEDED, 'completeRoute'],
] as const

const askAbout =
  (callName: string, args: object) =>
  ({ state }: Now) => {
    const trigger = surveyTriggerForEvent(callName, args)
    return trigger && getSurveyTriggers(state).includes(trigger) ? requestSurveyCall(trigger) : undefined
  }

/** A code answers the question on screen, unless that wants a number. */
const answerByCode =
  (code: ScannedCode) =>
  ({ state }: Now) => {
    const question = getQuestionToShow(state)
    if (!question) return
    const answer = readAnswer(question, typeof code === 'string' ? code : JSON.stringify(code))
    return answer === undefined
      ? notice('survey.qrcode.number.isNaN', NOTIFICATION_TYPE_ERROR)
      : changeAnswerValue(answer)
  }

const mustOpenPage = (state: RootState) =>
  hasOpenSurvey(state) && isLoggedIn(state) && !isNavigating(state) && !isPageOpen(state, 'SurveyPage')

/** An open survey has its page, whatever other pages come and go, and also after a restart. */
function* showSurvey() {
  while (true) {
    yield* until(mustOpenPage)
    yield* wait(SETTLING_MS)
    if (yield* read(mustOpenPage)) yield* send(pushNavigation('SurveyPage'))
  }
}

/** One that was taken away with its route leaves no empty page. */
function* closeEmptyPage() {
  const isEmpty = (state: RootState) => isOnPage(state, 'SurveyPage') && !hasOpenSurvey(state)
  while (true) {
    yield* until(isEmpty)
    yield* wait(0)
    if (yield* read(isEmpty)) yield* send(popNavigation())
  }
}

const fetchRouteSurveys = requestApiCall(
  'fetchSurveys',
  { surveyTypes: ALL_SURVEY_TYPES, ignoreLoadingFeedback: true, isNeeded: true },
  FETCH_ROUTE_SURVEYS,
)

export const surveyRoutine = [
  // It brings the surveys for working hours too. After a login the route may be there still, and the surveys have changed.
  latest(
    FETCH_ROUTE_DETAILS.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        args.hasLoadedRouteBefore || getLoadOutcome(state) === 'ignored' ? undefined : fetchRouteSurveys,
  ),
  every(queuedEvents, ({ payload }: Action<unknown>) => {
    const { callName, args } = payload as { readonly callName: string; readonly args: object }
    return askAbout(callName, args)
  }),
  ...acceptedEvents.map(([type, callName]) => every(type, () => askAbout(callName, {}))),
  every(READ_QUESTION_QR_CODE.SUCCEEDED, ({ payload: { data } }) => answerByCode(data)),
  pictureRoutine,
  showSurvey,
  closeEmptyPage,
] satisfies Routine
