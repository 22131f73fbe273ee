import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest'
import { runRoutine } from '../../app/testStore'
import { fulfillApiCall } from '../../calls/connectivity/actions'
import { PLUGIN_CALL_REQUESTED, resumeApp } from '../../calls/phone/actions'
import { FETCH_HOS_SERVICE_TYPE_DAYS_LIST, FETCH_HOS_SERVICE_TYPE_LIST } from '../../configuration/actions'
import * as driver from '../../driver/actions'
import type { HosEventType } from '../../server/operations/hoursOfService'
import { LOGOUT, loginOffline } from '../../session/security/actions'
import { is } from '../../store/action'
import { REQUEST_NOTIFICATION } from '../../ui/notification/actions'
import { getReminderMinutes, pauseRemindersRoutine } from './pauses'
import { phoneNoticesRoutine } from './phoneNotices'

const MINUTE = 60_000
const DRIVER = 3

test.each([
  [240, [180, 210, 225, 233, 240, 250, 260, 270, 280, 290]],
  [20, [5, 13, 20, 30, 40, 50, 60, 70]],
  [7, [7, 17, 27, 37, 47, 57]],
  [0, []],
])('a pause that is due after %i minutes is recalled after %j', (threshold, minutes) => {
  expect(getReminderMinutes(threshold)).toEqual(minutes)
})

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 4, 12, 7) }))
afterEach(() => void vi.useRealTimers())

function startWork(rules: object) {
  const app = runRoutine([pauseRemindersRoutine, phoneNoticesRoutine])
  const record = (
    set: typeof driver.START_BREAK | typeof driver.START_DUTY,
    hosType: HosEventType,
    driverId = DRIVER,
  ) =>
    app.send({
      type: set.QUEUED,
      payload: { args: { driverId, hosType, eventTime: new Date().toISOString() } },
    })
  app.send(
    loginOffline('dana'),
    fulfillApiCall(driver.FETCH_DRIVER.SUCCEEDED, { username: 'dana' }, { id: DRIVER } as never),
    fulfillApiCall(FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED, {}, { 1: { id: 1, ...rules } } as never),
    fulfillApiCall(FETCH_HOS_SERVICE_TYPE_DAYS_LIST.SUCCEEDED, { activeHosTypeId: 1 }, [
      { id: 1, tuesday: true, maxDutyMinutes: 480 },
    ] as never),
  )
  record(driver.START_DUTY, 'ON_DUTY')
  /** What the driver has read since the last look: which pause, when, and how many minutes. */
  let seen = 0
  const reminders = () => {
    const all = app.sent.flatMap(action => {
      if (!is(action, REQUEST_NOTIFICATION)) return []
      const { id, values } = action.payload.props as { id: string; values: { time: string } }
      const [, pause, phase] = id.match(/force\.(\w+)\.limit\.alert\.(\w+)/) ?? []
      return `${pause} ${phase} ${values.time}`
    })
    const fresh = all.slice(seen)
    seen = all.length
    return fresh
  }
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE)
  return { ...app, record, reminders, pass }
}

describe('in the app', () => {
  it('reminders come at their times, until the pause begins', async () => {
    const { pass, record, reminders } = startWork({
      lunchTimeThresholdMinutes: 20,
      breakTimeThresholdMinutes: 35,
    })
    await pass(4.9)
    expect(reminders()).toEqual([])
    await pass(0.2)
    expect(reminders()).toEqual(['lunch before 15', 'break before 30'])
    await pass(25)
    expect(reminders()).toEqual([
      'lunch before 7',
      'break before 15',
      'lunch onTime 0',
      'break before 7',
      'lunch after 10',
    ])
    record(driver.START_LUNCH, 'LUNCH_START')
    await pass(20)
    expect(reminders()).toEqual(['break onTime 0', 'break after 10'])
    record(driver.END_LUNCH, 'LUNCH_END')
    await pass(6)
    expect(reminders()).toEqual(['lunch before 15', 'break before 30'])
  })

  it('only the latest one comes when the phone has slept, with the minutes of now', async () => {
    const { pass, reminders, send } = startWork({ lunchTimeThresholdMinutes: 240 })
    vi.setSystemTime(Date.now() + 215 * MINUTE)
    send(resumeApp())
    await pass(0)
    expect(reminders()).toEqual(['lunch before 25'])
    await pass(11)
    expect(reminders()).toEqual(['lunch before 15'])
    vi.setSystemTime(Date.now() + 24 * 60 * MINUTE)
    send(resumeApp())
    await pass(60)
    expect(reminders()).toEqual([])
  })

  it('nobody is reminded who is logged out', async () => {
    const { pass, reminders, send } = startWork({ lunchTimeThresholdMinutes: 20 })
    send({ type: LOGOUT.REQUESTED, payload: { args: {} } })
    await pass(14)
    send(loginOffline('dana'))
    await pass(7)
    expect(reminders()).toEqual(['lunch onTime 0'])
  })
})

describe('the phone itself', () => {
  const asked = ({ sent }: ReturnType<typeof startWork>) =>
    sent.flatMap(action => {
      if (!is(action, PLUGIN_CALL_REQUESTED)) return []
      const { functionName, args } = action.payload
      const { id, value } = args as { id: string; value?: string }
      return [functionName, id.replace('NotificationId', '').replace('Notification', ' '), value]
        .filter(Boolean)
        .join(' ')
    })

  it('tells of lunch and of the end of duty, as long as they are to come', async () => {
    const work = startWork({ lunchTimeThresholdMinutes: 240, allowLunchAppointment: true })
    expect(asked(work)).toEqual(['schedule offDuty 720', 'schedule lunch OnTimeId 240'])
    work.sent.length = 0
    await work.pass(30)
    work.send(fulfillApiCall(driver.FETCH_DRIVER_STATUS.SUCCEEDED, { driverId: DRIVER }, {} as never))
    expect(asked(work)).toEqual(['schedule offDuty 690', 'schedule lunch OnTimeId 210'])
    work.sent.length = 0
    work.record(driver.START_LUNCH, 'LUNCH_START')
    // What can't be sent is tried again and again.
    work.send({ type: driver.START_DUTY.REQUESTED, payload: { args: {} } } as never)
    expect(asked(work)).toEqual(['remove lunch OnTimeId'])
  })

  it.each([
    ['a lunch', true, []],
    ['no lunch', false, ['scheduleNow lunch OffDutyId']],
  ])('is silent or not at the end of a duty with %s', async (_, hadLunch, expected) => {
    const work = startWork({ allowLunchAppointment: true })
    if (hadLunch) work.record(driver.START_LUNCH, 'LUNCH_START')
    await work.pass(300)
    work.sent.length = 0
    const helper = 4
    work.record(driver.END_DUTY, 'OFF_DUTY', helper)
    expect(asked(work)).toEqual([])
    work.record(driver.END_DUTY, 'OFF_DUTY')
    expect(asked(work).filter(call => !call.startsWith('remove'))).toEqual(expected)
    expect(asked(work)).toContain('remove offDuty')
  })
})
