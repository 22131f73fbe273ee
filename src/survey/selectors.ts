import type { RootState } from '../app/modules'

const NONE: readonly string[] = []

export const getSurveyTriggers = ({ survey }: RootState) => survey.surveyTriggers ?? NONE
