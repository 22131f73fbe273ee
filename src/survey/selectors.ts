import { createSelector } from 'reselect'
import type { RootState } from '../store/state'
import { findPlace, getNextQuestionId, getQuestions, isGiven } from './engine'

const NONE: readonly string[] = []

export const getSurveyTriggers = ({ survey }: RootState) => survey.surveyTriggers ?? NONE
export const hasOpenSurvey = ({ survey }: RootState) => survey.open !== undefined

const getOpen = ({ survey }: RootState) => survey.open
const getCurrentSurvey = ({ survey }: RootState) => survey.surveys?.[survey.open?.surveyIds[0] ?? '']
export const getAllSurveys = ({ survey }: RootState) => survey.surveys

export const hasMandatoryQuestionOnCurrentSurvey = createSelector([getCurrentSurvey], survey =>
  Boolean(survey && getQuestions(survey).some(({ mandatory }) => mandatory)),
)

const getCurrentStep = (state: RootState) => getOpen(state)?.steps.at(-1)
const getPlace = createSelector([getCurrentSurvey, getCurrentStep], (survey, step) =>
  survey ? findPlace(survey, step?.questionId) : undefined,
)
/** The one on screen, which may stand below another. */
export const getQuestionToShow = (state: RootState) => getPlace(state)?.question
/** How many questions were seen: the same one asked again is another. */
export const getQuestionNumber = (state: RootState) => getOpen(state)?.steps.length ?? 0
export const getCurrentValue = (state: RootState) => getCurrentStep(state)?.value
export const isFirstQuestion = (state: RootState) => getQuestionNumber(state) <= 1

const WITHOUT_WORDS: readonly unknown[] = ['CHECKBOX', 'ENTITY', 'PHOTO', 'SIGNATURE']

/** What was answered to the question above, in the driver's words. */
export const getParentQuestionAnswer = createSelector([getOpen, getPlace], (open, place) => {
  const parent = place?.parent
  const value = open?.steps.findLast(({ questionId }) => questionId === parent?.id)?.value
  return isGiven(value) && !WITHOUT_WORDS.includes(parent?.type) ? [value].flat().join(', ') : undefined
})

/** With the answer that stands there now, nothing follows. */
export const isLastQuestion = createSelector(
  [getCurrentSurvey, getOpen],
  (survey, open) => !survey || !open || getNextQuestionId(survey, open.steps) === undefined,
)
