import { createCallSet } from '../server/callSet'
import { type ActionType, action } from '../store/action'

export const FETCH_HOS_SURVEYS = createCallSet<'fetchSurveys'>('survey', 'FETCH_HOS_SURVEYS')
export const FETCH_ROUTE_SURVEYS = createCallSet<'fetchSurveys'>('survey', 'FETCH_ROUTE_SURVEYS')

export const RESET_SURVEY_REDUCER_STATE = 'survey/RESET_SURVEY_REDUCER_STATE' as ActionType
export const resetSurveyReducerState = action(RESET_SURVEY_REDUCER_STATE)
