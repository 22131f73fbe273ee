/*
 * Checks how the engine finds its way through a survey, using one small survey built in memory.
 * Each table row gives the steps taken so far and the id of the question that must come next,
 * where undefined means the survey is over. A separate test covers the value a new step starts
 * with.
 */
import { expect, it } from 'vitest'
import type { SurveyQuestion, SurveyRecord } from '../server/operations/surveys'
import { type AnswerValue, createStep, getNextQuestionId, type Step } from './engine'

/**
 * The id doubles as the order, so question 11 sorts before 12 wherever it stands in the list.
 */
const ask = (id: number, more: Partial<SurveyQuestion> = {}): SurveyQuestion => ({
  id,
  questionOrder: id,
  ...more,
})
const choice = (value: string, way: object) => ({ id: 1, value, ...way })

/**
 * Sorted, the way is 11, 12 with 121 and 122 below it, 13, 14, then 21, 22, 23.
 */
const survey: SurveyRecord = {
  id: 1,
  surveySections: [
    // Out of order, as a server may send them.
    { id: 20, sectionOrder: 2, surveyQuestions: [ask(21), ask(22, { finishSurvey: true }), ask(23)] },
    {
      id: 10,
      sectionOrder: 1,
      surveyQuestions: [
        ask(12, { loopQuestion: true, subQuestions: [ask(122), ask(121)] }),
        ask(11, {
          surveyQuestionDomain: [
            choice('end', { finishSurvey: true }),
            choice('jump', { nextQuestion: { id: 14 } }),
            choice('section', { nextSection: { id: 20 } }),
          ],
        }),
        ask(13, { loopQuestion: true, defaultAnswer: 'a' }),
        ask(14, { nextSection: { id: 20 } }),
      ],
    },
  ],
}

const step = (questionId: number, value?: AnswerValue, endsLoop?: boolean): Step => ({
  questionId,
  value,
  endsLoop,
})

// The last step decides, except below a question: after 122 the engine looks back for the step of
// 12, so that is the one carrying `endsLoop`.
it.each<[string, Step[], number | undefined]>([
  ['begins with the first section', [], 11],
  ['goes on in order', [step(11, 'other')], 12],
  ['ends early by the answer', [step(11, 'end')], undefined],
  ['jumps by the answer', [step(11, 'jump')], 14],
  ['jumps to another section', [step(11, 'section')], 21],
  ['asks what stands below an answer', [step(12, 'scratch')], 121],
  ['and all of that', [step(12, 'scratch'), step(121, '2')], 122],
  ['then the same again', [step(12, 'scratch'), step(121, '2'), step(122)], 12],
  ['nothing below a no', [step(12, false)], 13],
  ['until nothing more is said', [step(12, 'scratch'), step(121, '2'), step(122), step(12)], 13],
  ['or that was the last', [step(12, 'scratch', true), step(121, '2'), step(122)], 13],
  ['repeats without questions below', [step(13, 'a')], 13],
  ['and goes on after the last', [step(13, 'a'), step(13, 'b', true)], 14],
  ['follows the question where the answer says nothing', [step(14, 'x')], 21],
  ['ends where a question says so', [step(22, 'x')], undefined],
  ['ends after the last', [step(23, 'x')], undefined],
  ['ends where the office has taken the question away', [step(99, 'x')], undefined],
])('%s', (_, steps, expected) => {
  expect(getNextQuestionId(survey, steps)).toBe(expected)
})

// Question 14 has no default, so its step starts without a value.
it('begins with the answer that the office expects', () => {
  expect(createStep(survey, 13)).toEqual({ questionId: 13, value: 'a' })
  expect(createStep(survey, 14)).toEqual({ questionId: 14 })
})
