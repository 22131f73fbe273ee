/**
 * What is still to be done before and after the start of a route and after its end, in this order. Most of it waits for the driver: so
 * it's kept in the route's state and goes on after a restart. `workflow/agenda` says how each is done.
 */
export const AGENDA = [
  'startHelpersDuty',
  'explainLateStart',
  'beginDriving',
  'explainLateEnd',
  'endDuty',
  'confirmCompletion',
  'leaveRoute',
] as const
export type AgendaItem = (typeof AGENDA)[number]
