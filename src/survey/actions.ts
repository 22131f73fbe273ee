import type { ScannedCode } from '../platform/phone/calls'
import { createCallSet } from '../server/callSet'
import { type ActionType, action } from '../store/action'
import { createRequestActionSet } from '../store/requestActionSet'
import type { AnswerValue } from './engine'

export const FETCH_HOS_SURVEYS = createCallSet<'fetchSurveys'>('survey', 'FETCH_HOS_SURVEYS')
export const FETCH_ROUTE_SURVEYS = createCallSet<'fetchSurveys'>('survey', 'FETCH_ROUTE_SURVEYS')
export const SUBMIT_SURVEY_APPLIED = createCallSet<'submitSurveyApplied'>('survey', 'SUBMIT_SURVEY_APPLIED')
export const READ_QUESTION_QR_CODE = createRequestActionSet<{ readonly prompt: string }, ScannedCode>(
  'survey',
  'READ_QUESTION_QR_CODE',
)
/** With the number of the question that it answers. Gives the address of the picture's file. */
export const TAKE_QUESTION_PICTURE = createRequestActionSet<{ readonly number: number }, string>(
  'survey',
  'TAKE_QUESTION_PICTURE',
)

export const RESET_SURVEY_REDUCER_STATE = 'survey/RESET_SURVEY_REDUCER_STATE' as ActionType
export const resetSurveyReducerState = action(RESET_SURVEY_REDUCER_STATE)

/** Something happened for which the office has questions. */
export const REQUEST_SURVEY_CALL = 'survey/REQUEST_SURVEY_CALL' as ActionType<string>
export const requestSurveyCall = action(REQUEST_SURVEY_CALL)

export const CHANGE_ANSWER_VALUE = 'survey/CHANGE_ANSWER_VALUE' as ActionType<AnswerValue | undefined>
export const changeAnswerValue = action(CHANGE_ANSWER_VALUE)
/** Goes on with what was answered. */
export const ANSWER_QUESTION = 'survey/ANSWER_QUESTION' as ActionType
export const answerQuestion = action(ANSWER_QUESTION)
/** Goes on without an answer. */
export const SKIP_QUESTION = 'survey/SKIP_QUESTION' as ActionType
export const skipQuestion = action(SKIP_QUESTION)
/** Goes on with the answer, which is the last one to a question that's asked again and again. */
export const END_LOOP = 'survey/END_LOOP' as ActionType
export const endLoop = action(END_LOOP)
export const PREVIOUS_QUESTION = 'survey/PREVIOUS_QUESTION' as ActionType
export const previousQuestion = action(PREVIOUS_QUESTION)

/** What the driver answered in one survey, as the server gets it. */
export interface SurveyApplied {
  readonly survey: { readonly id: number }
  readonly surveyType: string
  readonly appliedDate: string
  readonly surveyAnswers: readonly {
    readonly surveyQuestion: { readonly id: number }
    readonly answerOrder: number
    readonly value: AnswerValue
  }[]
}

/** One survey is over, and the event has another. */
export const BEGIN_NEXT_SURVEY = 'survey/BEGIN_NEXT_SURVEY' as ActionType<SurveyApplied>
export const beginNextSurvey = action(BEGIN_NEXT_SURVEY)
/** The driver has finished all surveys of an event. */
export const FULFILL_SURVEY = 'survey/FULFILL_SURVEY' as ActionType<readonly SurveyApplied[]>
export const fulfillSurvey = action(FULFILL_SURVEY)
