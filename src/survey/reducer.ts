import { createReducer, on } from '../store/reducer'
import { FETCH_HOS_SURVEYS, FETCH_ROUTE_SURVEYS, RESET_SURVEY_REDUCER_STATE } from './actions'

export interface SurveyState {
  /** The events for which there are surveys. */
  readonly surveyTriggers?: readonly string[]
}

const initialState: SurveyState = {}

export const reducer = createReducer<SurveyState>(
  initialState,
  on([FETCH_HOS_SURVEYS.SUCCEEDED, FETCH_ROUTE_SURVEYS.SUCCEEDED], (survey, { data }) => {
    survey.surveyTriggers = [...new Set([...(survey.surveyTriggers ?? []), ...data.surveyTriggers])]
  }),
  on(RESET_SURVEY_REDUCER_STATE, () => initialState),
)

declare module '../store/state' {
  interface RootState {
    readonly survey: ReturnType<typeof reducer>
  }
}
