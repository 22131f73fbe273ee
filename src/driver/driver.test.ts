import { describe, expect, it } from 'vitest'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { RequestActionSet } from '../store/requestActionSet'
import * as driver from './actions'
import { groupByDay } from './hosSummary'
import { createMileageReport } from './mileageReport'
import { reducer } from './reducer'
import { getHelpers, getLastLetterAndSequenceFromDriverUdf, getOnDutyTimeDurationMinutes } from './selectors'

const DRIVER = 3
const HELPER = 8
const eventTime = '2024-05-31T12:00:00.000Z'
const onDriver = reducer(undefined, {
  type: driver.FETCH_DRIVER.SUCCEEDED,
  payload: { args: { username: 'dana' }, data: { id: DRIVER } },
})

describe('the hours of service', () => {
  it.each<[string, RequestActionSet['QUEUED'], number, HosEventType, object]>([
    ['the driver', driver.START_BREAK.QUEUED, DRIVER, 'BREAK_START', { status: 'BREAK_START', helpers: {} }],
    [
      'a helper',
      driver.START_BREAK.QUEUED,
      HELPER,
      'BREAK_START',
      { helpers: { 8: { id: HELPER, status: 'BREAK_START', lastStatusTime: eventTime } } },
    ],
    [
      'everyone, for lunch',
      driver.START_LUNCH.QUEUED,
      HELPER,
      'LUNCH_START',
      { status: 'LUNCH_START', lastLunchStatusTime: eventTime, helpers: {} },
    ],
    ['nobody when it is sent', driver.START_DUTY.REQUESTED, DRIVER, 'ON_DUTY', { helpers: {} }],
    ['nobody when it was sent', driver.START_DUTY.SUCCEEDED, DRIVER, 'ON_DUTY', { helpers: {} }],
  ])('change for %s as soon as an event is queued', (_, type, driverId, hosType, changes) => {
    const state = reducer(onDriver, { type, payload: { args: { driverId, hosType, eventTime } } })
    expect(state).toMatchObject(changes)
    expect(state.status).toBe('status' in changes ? changes.status : undefined)
  })

  it("know of a lunch that was recorded on another phone, also where this one knows of yesterday's", () => {
    const lunch = (eventTime: string) => ({ eventType: 'LUNCH_START', eventTime })
    const [yesterday, today] = ['2024-05-30T12:00:00.000Z', '2024-05-31T11:00:00.000Z']
    const state = [
      {
        type: driver.START_LUNCH.QUEUED,
        args: { driverId: DRIVER, hosType: 'LUNCH_START', eventTime: yesterday },
      },
      {
        type: driver.FETCH_DUTY_START.SUCCEEDED,
        args: { driverId: DRIVER },
        data: [{ events: [lunch(yesterday), lunch(today)] }],
      },
    ].reduce((before, { type, ...payload }) => reducer(before, { type, payload }), onDriver)
    expect(state.lastLunchStatusTime).toBe(today)
  })

  it('follow the rules of the day on which duty began, also past midnight', () => {
    const events = [
      [driver.START_DUTY, 'ON_DUTY', new Date(2024, 4, 30, 20)],
      [driver.START_BREAK, 'BREAK_START', new Date(2024, 4, 31, 1)],
      [driver.END_BREAK, 'BREAK_END', new Date(2024, 4, 31, 2)],
      [driver.END_DUTY, 'OFF_DUTY', new Date(2024, 4, 31, 4)],
    ] as const
    const limits = events.map((_, last) => {
      const state = events.slice(0, last + 1).reduce(
        (before, [{ QUEUED: type }, hosType, time]) =>
          reducer(before, {
            type,
            payload: { args: { driverId: DRIVER, hosType, eventTime: time.toISOString() } },
          }),
        onDriver,
      )
      const hosDaysTypes = [
        { id: 1, thursday: true, maxDutyMinutes: 480 },
        { id: 2, friday: true, maxDutyMinutes: 360 },
      ]
      return getOnDutyTimeDurationMinutes({ driver: state, configuration: { hosDaysTypes } } as never)
    })
    expect(limits).toEqual([480, 480, 480, 0])
  })

  it.each([
    ['after a break', new Date(2024, 4, 31, 12), new Date(2024, 4, 31, 13), true],
    ['no more after a night', new Date(2024, 4, 30, 18), new Date(2024, 4, 31, 6), false],
    ['no more after a night shift', new Date(2024, 4, 31, 6), new Date(2024, 4, 31, 22), false],
  ])('tell %s who has gone home', (_, end, start, isKnown) => {
    const events = [
      [driver.END_DUTY, 'OFF_DUTY', HELPER, end],
      [driver.START_DUTY, 'ON_DUTY', DRIVER, start],
    ] as const
    const state = events.reduce(
      (before, [{ QUEUED: type }, hosType, driverId, time]) =>
        reducer(before, { type, payload: { args: { driverId, hosType, eventTime: time.toISOString() } } }),
      onDriver,
    )
    expect(HELPER in getHelpers({ driver: state } as never)).toBe(isKnown)
  })

  it('are summed up by the day on which the driver was at work', () => {
    const event = (id: number, time: Date) => ({
      id,
      eventType: 'ON_DUTY' as const,
      eventTime: time.toISOString(),
    })
    const late = event(1, new Date(2024, 4, 30, 23, 59))
    const early = event(2, new Date(2024, 4, 31, 0, 1))
    const night = event(3, new Date(2024, 4, 30, 22))
    expect(Object.values(groupByDay([{ events: [late, early] }, { events: [night] }, {}]))).toEqual([
      { date: '2024-05-30', events: [late, night] },
      { date: '2024-05-31', events: [early] },
    ])
  })
})

it('adds up the distance of each day, the newest first', () => {
  const legs = [
    { departureTime: '2024-05-30T08:00', distance: 1000, departureLocationKey: 'depot' },
    { departureTime: '2024-05-30T09:00', distance: '2500' },
    { departureTime: '2024-05-31T08:00', distance: 'unknown' },
  ]
  expect(createMileageReport(legs)).toMatchObject([
    3500,
    { date: '2024-05-31', total: 0 },
    { date: '2024-05-30', total: 3500, stops: [{ arrivalLocationKey: 'depot' }, legs[0], legs[1]] },
  ])
  expect(createMileageReport([])).toEqual([])
})

it('numbers invoices by the fields that the driver got last', () => {
  const udfs = {
    7: { id: 7, key: 'DRIVERSEQ', value: '41' },
    9: { id: 9, key: 'DRIVERLETTER', value: 'B' },
    12: { id: 12, key: 'DRIVERSEQ', value: '1' },
  }
  const state = { driver: { ...onDriver, driver: { id: DRIVER, udfs } } }
  expect(getLastLetterAndSequenceFromDriverUdf(state as never)).toEqual({
    driverletter: udfs[9],
    driverseq: udfs[12],
  })
})
