/** The events for which the office may have a survey, by the calls that report them. */
const TRIGGERS: Readonly<Record<string, string>> = {
  startDuty: 'HOS_ON_DUTY',
  endDuty: 'HOS_OFF_DUTY',
  startRoute: 'ROUTE_START_ROUTE',
  departOrigin: 'ROUTE_DEPART_ORIGIN',
  arriveDestination: 'ROUTE_ARRIVE_DESTINATION',
  completeRoute: 'ROUTE_COMPLETE_ROUTE',
  arriveStop: 'ARRIVE_STOP',
  departStop: 'DEPART_STOP',
  startService: 'SERVICE',
  cancelStop: 'CANCEL',
  undeliverStop: 'UNDELIVERABLE',
  redeliverStop: 'REDELIVERY',
}

const HOS_TRIGGERS: Readonly<Record<string, string>> = {
  LUNCH_START: 'HOS_START_LUNCH',
  LUNCH_END: 'HOS_END_LUNCH',
  BREAK_START: 'HOS_START_BREAK',
  BREAK_END: 'HOS_END_BREAK',
  DRIVING_START: 'HOS_START_DRIVE',
  DRIVING_END: 'HOS_END_DRIVE',
  WAIT_START: 'HOS_START_WAIT',
  WAIT_END: 'HOS_END_WAIT',
}

export const surveyTriggerForEvent = (callName: string, args: object): string | undefined =>
  callName === 'sendHosEvent' ? HOS_TRIGGERS[String(Reflect.get(args, 'hosType'))] : TRIGGERS[callName]
