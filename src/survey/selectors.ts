import type { RootState } from '../store/state'

const NONE: readonly string[] = []

export const getSurveyTriggers = ({ survey }: RootState) => survey.surveyTriggers ?? NONE
