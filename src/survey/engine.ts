import type { SurveyQuestion, SurveyRecord } from '../server/operations/surveys'
import type { Id, Ref } from '../server/records'

export type AnswerValue = string | boolean | readonly string[]

/** A question on the way through a survey, with what was answered there. */
export interface Step {
  readonly questionId: Id
  readonly value?: AnswerValue
  /** The driver has nothing more to add to a question that's asked again and again. */
  readonly endsLoop?: boolean
}

interface Place {
  readonly question: SurveyQuestion
  readonly parent?: SurveyQuestion
}

const isSame = (one: Ref | undefined, other: Ref) => one?.id === other.id

/** "No" is an answer, an emptied field is none. */
export const isGiven = (value: AnswerValue | undefined): value is AnswerValue =>
  typeof value === 'boolean' || Boolean(value?.length)

/** "No" isn't enough where an answer is a must, and there is nothing more to ask about it. */
export const isMoreThanNo = (value: AnswerValue | undefined) => value !== false && isGiven(value)

/** While a number is being typed it may still end in a point. */
const NUMBERS: Readonly<Record<string, RegExp>> = { INT: /^-?\d*$/, DECIMAL: /^-?\d*\.?\d*$/ }

/** What was typed or scanned as an answer. Keyboards write decimals as their country does, the server in one way. */
export function readAnswer({ type = '' }: SurveyQuestion, text: string): string | undefined {
  const number = NUMBERS[type]
  if (!number) return text
  const value = text.replace(',', '.')
  return number.test(value) ? value : undefined
}

/** What stands in the field before the driver says anything. */
function getDefaultValue({ type, defaultAnswer }: SurveyQuestion): AnswerValue | undefined {
  if (!defaultAnswer) return undefined
  if (type === 'CHECKBOX') return defaultAnswer === 'true'
  return type === 'PICKLIST_MULTISELECT' ? [defaultAnswer] : defaultAnswer
}

const inOrder = (questions: readonly SurveyQuestion[] = []) =>
  questions.toSorted((one, other) => (one.questionOrder ?? 0) - (other.questionOrder ?? 0))

const getSections = ({ surveySections = [] }: SurveyRecord) =>
  surveySections
    .toSorted((one, other) => (one.sectionOrder ?? 0) - (other.sectionOrder ?? 0))
    .map(section => ({ ...section, questions: inOrder(section.surveyQuestions) }))

/** Without those below other questions. */
export const getQuestions = (survey: SurveyRecord): readonly SurveyQuestion[] =>
  getSections(survey).flatMap(({ questions }) => questions)

export function findPlace(survey: SurveyRecord, questionId: Id | undefined): Place | undefined {
  for (const question of getQuestions(survey)) {
    if (question.id === questionId) return { question }
    const below = question.subQuestions?.find(({ id }) => id === questionId)
    if (below) return { question: below, parent: question }
  }
  return undefined
}

export function createStep(survey: SurveyRecord, questionId: Id): Step {
  const value = getDefaultValue(findPlace(survey, questionId)?.question ?? { id: questionId })
  return value === undefined ? { questionId } : { questionId, value }
}

/** What the answer, or else the question, says of how to go on. */
function follow(survey: SurveyRecord, question: SurveyQuestion, value?: AnswerValue): Id | undefined {
  const chosen = question.surveyQuestionDomain?.find(domain => domain.value === value)
  const steers = (way?: typeof chosen | SurveyQuestion) =>
    way?.finishSurvey || way?.nextQuestion || way?.nextSection ? way : undefined
  const way = steers(chosen) ?? steers(question)
  if (way?.finishSurvey) return undefined
  if (way?.nextQuestion) return way.nextQuestion.id
  if (way?.nextSection) {
    return getSections(survey).find(section => isSame(way.nextSection, section))?.questions[0]?.id
  }
  const questions = getQuestions(survey)
  return questions[questions.findIndex(({ id }) => id === question.id) + 1]?.id
}

/** The question after the last step; none when the survey is over. A question left without an answer has none below it. */
export function getNextQuestionId(survey: SurveyRecord, steps: readonly Step[]): Id | undefined {
  const step = steps.at(-1)
  if (!step) return getQuestions(survey)[0]?.id
  const place = findPlace(survey, step.questionId)
  if (!place) return undefined
  const { question, parent } = place
  const isAnswered = isMoreThanNo(step.value)

  if (!parent) {
    const [firstBelow] = inOrder(question.subQuestions)
    if (isAnswered && firstBelow) return firstBelow.id
    const isRepeated = question.loopQuestion && isAnswered && !step.endsLoop
    return isRepeated ? question.id : follow(survey, question, step.value)
  }
  const siblings = inOrder(parent.subQuestions)
  const nextBelow = siblings[siblings.findIndex(({ id }) => id === question.id) + 1]
  if (nextBelow) return nextBelow.id
  const parentStep = steps.findLast(({ questionId }) => questionId === parent.id)
  return parent.loopQuestion && !parentStep?.endsLoop ? parent.id : follow(survey, parent, parentStep?.value)
}
