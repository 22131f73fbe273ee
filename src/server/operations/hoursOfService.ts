import { asSent, byId, first, recordIn, recordsIn } from '../answers'
import type { HoursOfServiceType, HoursOfServiceTypeDays } from '../configurationRecords'
import { get, path, post, query } from '../operation'
import { createFilters, where } from '../query'
import type { Id, Time } from '../records'

export type HosEventType =
  | 'ON_DUTY'
  | 'OFF_DUTY'
  | 'DRIVING_START'
  | 'DRIVING_END'
  | 'BREAK_START'
  | 'BREAK_END'
  | 'LUNCH_START'
  | 'LUNCH_END'
  | 'WAIT_START'
  | 'WAIT_END'

export interface HosEventRecord {
  readonly id?: Id
  readonly eventType: HosEventType
  readonly eventTime: Time
}

interface HosEvent {
  readonly driverId: Id
  readonly eventTime: Time
  readonly hosType: HosEventType
}

const toRecord = ({ eventTime, hosType }: HosEvent) => ({ eventTime, eventType: hosType })

/** "LUNCH_END" is sent to EndLunch. */
const eventWord = (hosType: HosEventType) =>
  hosType
    .split('_')
    .reverse()
    .map(word => word.charAt(0) + word.slice(1).toLowerCase())
    .join('')

interface Period {
  readonly beginDate: Time
  readonly endDate: Time
}

export interface MileageReportLeg {
  /** Begins with the day: "2024-05-31…". */
  readonly departureTime: string
  /** In metres. */
  readonly distance?: number | string
  readonly departureLocationDescription?: string
  readonly departureLocationKey?: string
  readonly arrivalLocationDescription?: string
  readonly arrivalLocationKey?: string
  readonly routeKey?: string
}

export const hoursOfServiceOperations = {
  startDuty: post(
    '/HOS/StartDuty',
    ({ hoursOfServiceTypeId, ...event }: HosEvent & { readonly hoursOfServiceTypeId?: Id }) => ({
      driver: { id: event.driverId },
      events: [toRecord(event)],
      ...(hoursOfServiceTypeId && { hoursOfServiceType: { id: hoursOfServiceTypeId } }),
    }),
  ),
  endDuty: post(({ driverId }: HosEvent) => path`/HOS/EndDuty/${driverId}`, toRecord),
  sendHosEvent: post(
    ({ hosType, driverId }: HosEvent) => path`/HOS/${eventWord(hosType)}/${driverId}`,
    toRecord,
  ),
  sendGeolocation: post(
    ({
      driverId,
    }: {
      readonly driverId: Id
      readonly eventTime: Time
      readonly eventType: HosEventType
      readonly latitude: number
      readonly longitude: number
      readonly accuracyMeters: number
      readonly provider: string
    }) => path`/HOS/GeoLocation/${driverId}`,
    ({ eventTime, eventType, latitude, longitude, accuracyMeters, provider }) => ({
      eventTime,
      eventType,
      latitude,
      longitude,
      accuracyMeters,
      coordinateProvider: provider,
    }),
    undefined,
    { withDefaultHeaders: true },
  ),

  /** The driver's last event. */
  fetchDriverStatus: get(
    ({ driverId }: { readonly driverId: Id }) => path`/HOS/Status/ByDriver/${driverId}`,
    (answer?: { readonly events?: readonly HosEventRecord[] }) => first(recordIn(answer)?.events),
  ),
  fetchHosSummary: post(
    ({ driverId }: Period & { readonly driverId: Id }) => path`/HOS/retrieveHOSByDriver/${driverId}`,
    ({ beginDate, endDate }) => ({ beginDate, endDate }),
    recordsIn<{ readonly events?: readonly HosEventRecord[] }>,
  ),
  fetchMileageReport: post(
    '/Mileage/Calculate',
    ({ beginDate, endDate }: Period) => ({ from: beginDate, to: endDate }),
    recordsIn<MileageReportLeg>,
  ),

  fetchHosServiceTypeList: get('/HoursOfServiceType', byId<HoursOfServiceType>),
  fetchHosServiceTypeDaysList: query(
    'HoursOfServiceTypeDays',
    createFilters([
      'id',
      'maxDutyMinutes',
      'monday',
      'tuesday',
      'wednesday',
      'thursday',
      'friday',
      'saturday',
      'sunday',
    ]),
    ({ activeHosTypeId }: { readonly activeHosTypeId: Id }) =>
      where({ attr: 'hoursOfServiceType.id', eq: activeHosTypeId }),
    asSent<readonly HoursOfServiceTypeDays[]>,
  ),
}
