import { byId } from '../server/answers'
import type { SurveyRecord } from '../server/operations/surveys'
import type { Id, Table } from '../server/records'
import { LOGOUT } from '../session/security/actions'
import { createReducer, replaceOn } from '../store/reducer'
import {
  ANSWER_QUESTION,
  BEGIN_NEXT_SURVEY,
  CHANGE_ANSWER_VALUE,
  END_LOOP,
  FETCH_HOS_SURVEYS,
  FETCH_ROUTE_SURVEYS,
  FULFILL_SURVEY,
  PREVIOUS_QUESTION,
  REQUEST_SURVEY_CALL,
  RESET_SURVEY_REDUCER_STATE,
  SKIP_QUESTION,
  type SurveyApplied,
} from './actions'
import { createStep, getNextQuestionId, type Step } from './engine'

/** The surveys of one event, asked one after the other. */
interface OpenSurvey {
  readonly trigger: string
  /** The one on screen first. */
  readonly surveyIds: readonly Id[]
  readonly finished: readonly SurveyApplied[]
  /** The way to the question on screen, which is last. */
  readonly steps: readonly Step[]
  /** Where the driver came back from: answers are found again on the same way. */
  readonly ahead: readonly Step[]
}

interface SurveyState {
  /** The events for which there are surveys. */
  readonly surveyTriggers?: readonly string[]
  readonly surveys?: Table<SurveyRecord>
  readonly open?: OpenSurvey
  /** Events that came meanwhile and have surveys too. */
  readonly waiting?: readonly string[]
}

const initialState: SurveyState = {}

/** Opens the first of the surveys that has a question. */
function begin(survey: SurveyState, open: Omit<OpenSurvey, 'steps' | 'ahead'>): SurveyState {
  const surveyIds = open.surveyIds.filter(id => {
    const record = survey.surveys?.[id]
    return record && getNextQuestionId(record, []) !== undefined
  })
  const record = survey.surveys?.[surveyIds[0] ?? '']
  const questionId = record && getNextQuestionId(record, [])
  if (!record || questionId === undefined) return survey
  return { ...survey, open: { ...open, surveyIds, steps: [createStep(record, questionId)], ahead: [] } }
}

/** Opens the surveys of the first event that has a question. */
function askAbout(survey: SurveyState, triggers: readonly string[]): SurveyState {
  const [trigger, ...waiting] = triggers
  if (trigger === undefined) return survey
  const surveyIds = Object.values(survey.surveys ?? {})
    .filter(({ surveyApplyRules = [] }) => surveyApplyRules.some(rule => rule.surveyType === trigger))
    .map(({ id }) => id)
  const asked = begin({ ...survey, waiting }, { trigger, surveyIds, finished: [] })
  return asked.open ? asked : askAbout(asked, waiting)
}

/** Changes the last step and goes on to the question that follows from it. At the end the last one stays. */
const goOn = (change: (step: Step) => Step) => (survey: SurveyState) => {
  const { open, surveys } = survey
  const record = surveys?.[open?.surveyIds[0] ?? '']
  const last = open?.steps.at(-1)
  if (!open || !record || !last) return survey
  const steps = [...open.steps.slice(0, -1), change(last)]
  const questionId = getNextQuestionId(record, steps)
  if (questionId === undefined) return { ...survey, open: { ...open, steps } }
  const [known, ...ahead] = open.ahead
  const isKnownWay = known?.questionId === questionId
  return {
    ...survey,
    open: {
      ...open,
      steps: [...steps, isKnownWay ? known : createStep(record, questionId)],
      ahead: isKnownWay ? ahead : [],
    },
  }
}

export const reducer = createReducer<SurveyState>(
  initialState,
  replaceOn(FETCH_HOS_SURVEYS.SUCCEEDED, (survey, { data }) => ({
    ...survey,
    surveyTriggers: [...new Set([...(survey.surveyTriggers ?? []), ...data.surveyTriggers])],
    surveys: { ...survey.surveys, ...byId(data.surveys) },
  })),
  // With a route come all there are. What the driver is answering stays as it was asked.
  replaceOn(FETCH_ROUTE_SURVEYS.SUCCEEDED, (survey, { data }) => {
    const open = (survey.open?.surveyIds ?? []).flatMap(id => survey.surveys?.[id] ?? [])
    return {
      ...survey,
      surveyTriggers: data.surveyTriggers,
      surveys: { ...byId(data.surveys), ...byId(open) },
    }
  }),
  // A second event waits until the driver is done with the first: working hours may begin with the route. The same one
  // of a helper asks nothing new.
  replaceOn(REQUEST_SURVEY_CALL, (survey, trigger) => {
    const { open, waiting = [] } = survey
    if (!open) return askAbout(survey, [trigger])
    return open.trigger === trigger || waiting.includes(trigger)
      ? survey
      : { ...survey, waiting: [...waiting, trigger] }
  }),
  replaceOn(CHANGE_ANSWER_VALUE, (survey, value) => {
    const last = survey.open?.steps.at(-1)
    if (!survey.open || !last) return survey
    const steps = [...survey.open.steps.slice(0, -1), { questionId: last.questionId, value }]
    return { ...survey, open: { ...survey.open, steps } }
  }),
  replaceOn(
    ANSWER_QUESTION,
    goOn(({ questionId, value }) => ({ questionId, value })),
  ),
  replaceOn(
    SKIP_QUESTION,
    goOn(({ questionId }) => ({ questionId })),
  ),
  replaceOn(
    END_LOOP,
    goOn(step => ({ ...step, endsLoop: true })),
  ),
  replaceOn(PREVIOUS_QUESTION, survey => {
    const { open } = survey
    const last = open?.steps.at(-1)
    if (!open || !last || open.steps.length === 1) return survey
    return { ...survey, open: { ...open, steps: open.steps.slice(0, -1), ahead: [last, ...open.ahead] } }
  }),
  replaceOn(BEGIN_NEXT_SURVEY, (survey, applied) => {
    if (!survey.open) return survey
    const { trigger, surveyIds, finished } = survey.open
    return begin(survey, { trigger, surveyIds: surveyIds.slice(1), finished: [...finished, applied] })
  }),
  replaceOn(FULFILL_SURVEY, ({ open: _, waiting = [], ...survey }) => askAbout(survey, waiting)),
  replaceOn(LOGOUT.REQUESTED, ({ open: _1, waiting: _2, ...survey }) => survey),
  replaceOn(RESET_SURVEY_REDUCER_STATE, () => initialState),
)

declare module '../store/state' {
  interface RootState {
    readonly survey: ReturnType<typeof reducer>
  }
}
