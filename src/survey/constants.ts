/**
 * Names the survey events in two groups and joins them, route events first; `as const` keeps each
 * name a literal, so `SurveyType` is derived from the lists and follows every change to them.
 */
export const HOS_SURVEY_TYPES = [
  'HOS_ON_DUTY',
  'HOS_OFF_DUTY',
  'HOS_START_BREAK',
  'HOS_END_BREAK',
  'HOS_START_DRIVE',
  'HOS_END_DRIVE',
  'HOS_START_LUNCH',
  'HOS_END_LUNCH',
  'HOS_START_WAIT',
  'HOS_END_WAIT',
] as const

export const ROUTE_SURVEY_TYPES = [
  'ROUTE_START_ROUTE',
  'ROUTE_DEPART_ORIGIN',
  'ROUTE_ARRIVE_DESTINATION',
  'ROUTE_COMPLETE_ROUTE',
  'ARRIVE_STOP',
  'DEPART_STOP',
  'SERVICE',
  'CANCEL',
  'UNDELIVERABLE',
  'REDELIVERY',
] as const

export const ALL_SURVEY_TYPES = [...ROUTE_SURVEY_TYPES, ...HOS_SURVEY_TYPES] as const
/** The events for which the office can ask the driver something. */
export type SurveyType = (typeof ALL_SURVEY_TYPES)[number]
