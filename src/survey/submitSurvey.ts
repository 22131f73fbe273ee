import { pushItem, pushMultipleItems } from '../calls/queue/actions'
import type { Sendable } from '../store/sendable'
import { popNavigation } from '../ui/actions'
import { isOnPage } from '../ui/selectors'
import {
  beginNextSurvey,
  changeAnswerValue,
  fulfillSurvey,
  SUBMIT_SURVEY_APPLIED,
  type SurveyApplied,
} from './actions'
import { isGiven } from './engine'
import { hasOpenSurvey } from './selectors'

/** Another event may have questions too. */
const leaveSurveyPage: Sendable = ({ state }) =>
  isOnPage(state, 'SurveyPage') && !hasOpenSurvey(state) ? popNavigation() : undefined

/** Ends the survey on screen with the answers of the way that was taken. */
export const submitSurvey: Sendable = ({ state, now }) => {
  const { open } = state.survey
  const [id, ...others] = open?.surveyIds ?? []
  if (!open || id === undefined) return
  const applied: SurveyApplied = {
    survey: { id },
    surveyType: open.trigger,
    appliedDate: now,
    surveyAnswers: open.steps.flatMap(({ questionId, value }, index) =>
      isGiven(value) ? [{ surveyQuestion: { id: questionId }, answerOrder: index + 1, value }] : [],
    ),
  }
  if (others.length > 0) return beginNextSurvey(applied)

  const all = [...open.finished, applied]
  const answered = all.filter(({ surveyAnswers }) => surveyAnswers.length > 0)
  return [
    // First: who waits for the driver's answers sends them too.
    answered.length > 0
      ? pushMultipleItems(
          answered.map(surveyApplied =>
            pushItem('submitSurveyApplied', { surveyApplied }, SUBMIT_SURVEY_APPLIED),
          ),
        )
      : [],
    fulfillSurvey(all),
    leaveSurveyPage,
  ]
}

/** Ends the survey with the answers given so far: what stands on screen is one only if the driver came back to it. */
export const leaveSurvey: Sendable = ({ state }) => [
  state.survey.open?.ahead.length === 0 ? changeAnswerValue(undefined) : [],
  submitSurvey,
]
