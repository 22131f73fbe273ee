import { expect, it } from 'vitest'
import { requestPluginCall } from '../src/calls/phone/actions'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../src/platform/phone/calls'
import {
  answerQuestion,
  changeAnswerValue,
  previousQuestion,
  READ_QUESTION_QR_CODE,
  requestSurveyCall,
  skipQuestion,
} from '../src/survey/actions'
import type { AnswerValue } from '../src/survey/engine'
import { takeQuestionPicture } from '../src/survey/pictures'
import {
  getCurrentValue,
  getQuestionToShow,
  getSurveyTriggers,
  hasOpenSurvey,
  isLastQuestion,
} from '../src/survey/selectors'
import { leaveSurvey, submitSurvey } from '../src/survey/submitSurvey'
import { getNotification } from '../src/ui/notification/selectors'
import { app, logIn, logOut, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arrive, drive, isSent, received } from './visit'

// What the office asks when something happens.

startEachTestAnew()

const asked = () => app.read(getQuestionToShow)?.question
const answer = (value: AnswerValue) => app.send(changeAnswerValue(value), answerQuestion())

async function driveWithSurveys(...triggers: string[]) {
  simulator.control.releaseSurveys(true, triggers)
  const stops = await drive('Duende', 'La Puerta')
  await until(() => triggers.every(trigger => app.read(getSurveyTriggers).includes(trigger)))
  return stops
}

it('asks at the arrival, goes the way of the answers, and sends that way alone', async () => {
  await driveWithSurveys('ARRIVE_STOP')
  arrive()
  await until(() => app.page() === 'SurveyPage')
  answer('In the street')
  expect(asked()).toBe('How many metres did you walk?')
  app.send(changeAnswerValue('80'))
  expect(app.read(isLastQuestion)).toBe(true)
  // The event waits as long as the driver answers, also when the app dies meanwhile.
  expect(received('arriveStop')).toEqual([])
  await app.services.saved()
  await startApp()
  expect(asked()).toBe('How many metres did you walk?')
  expect(app.read(getCurrentValue)).toBe('80')

  app.send(previousQuestion())
  answer('Not at all')
  expect(asked()).toBe('What was in the way?')
  app.send(changeAnswerValue('A market'), submitSurvey)
  expect(app.page()).not.toBe('SurveyPage')
  await until(isSent)
  expect(simulator.data.submissions.surveys).toMatchObject([
    { surveyType: 'ARRIVE_STOP', surveyAnswers: [{ value: 'Not at all' }, { value: 'A market' }] },
  ])
  expect(received('arriveStop', 'submitSurveyApplied').map(({ call }) => call)).toEqual([
    'arriveStop',
    'submitSurveyApplied',
  ])
})

it('sends nothing when nothing was answered, and asks nothing without a survey', async () => {
  await driveWithSurveys('DEPART_STOP')
  arrive()
  await until(isSent)
  expect(app.read(hasOpenSurvey)).toBe(false)
  expect(simulator.data.submissions.surveys).toEqual([])
})

it('a logout takes an open survey along', async () => {
  await driveWithSurveys('ARRIVE_STOP')
  arrive()
  await until(() => app.page() === 'SurveyPage')
  app.send(skipQuestion())
  await logOut()
  expect(app.read(hasOpenSurvey)).toBe(false)
})

it('asks also after a login in the middle of the route', async () => {
  await driveWithSurveys('ARRIVE_STOP')
  await logOut()
  await logIn(app, simulator)
  await until(() => app.page() === 'StopListPage')
  await until(() => app.read(getSurveyTriggers).includes('ARRIVE_STOP'))
})

it('takes "no" for an answer', async () => {
  await driveWithSurveys('DEPART_STOP')
  app.send(requestSurveyCall('DEPART_STOP'))
  answer(false)
  expect(asked()).toBe('Which product is missing on the shelf?')
  // Not given yet.
  app.send(changeAnswerValue('1'), leaveSurvey)
  await until(() => simulator.data.submissions.surveys.length > 0)
  expect(simulator.data.submissions.surveys).toMatchObject([{ surveyAnswers: [{ value: false }] }])
})

it('asks about one event after the other', async () => {
  await driveWithSurveys('DEPART_STOP', 'HOS_OFF_DUTY')
  app.send(...['DEPART_STOP', 'HOS_OFF_DUTY', 'DEPART_STOP'].map(requestSurveyCall))
  await until(() => app.page() === 'SurveyPage')
  app.send(submitSurvey)
  expect(asked()).toBe('Was the rest long enough?')
  expect(app.page()).toBe('SurveyPage')
  app.send(submitSurvey)
  expect(app.page()).toBe('StopListPage')
})

it('reads an answer from a code, but no number from a word', async () => {
  await driveWithSurveys('ROUTE_START_ROUTE')
  app.send(requestSurveyCall('ROUTE_START_ROUTE'))
  for (const data of ['84210', 'Box 7']) {
    app.phone.controls.answerNext(QRCODE, QRCODE_SCAN_FUNCTION, { status: 'succeeded', data })
    app.send(requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt: '' }, READ_QUESTION_QR_CODE))
    await until(() => app.read(getCurrentValue) === '84210')
  }
  await until(() => app.read(getNotification))
  expect(app.read(getNotification)).toMatchObject({ props: { id: 'survey.qrcode.number.isNaN' } })
  expect(app.read(getCurrentValue)).toBe('84210')
})

it('takes the picture for a question, also when the phone ended the app meanwhile', async () => {
  await driveWithSurveys('ARRIVE_STOP')
  arrive()
  await until(() => app.page() === 'SurveyPage')
  answer('Not at all')
  app.send(skipQuestion())
  expect(asked()).toBe('Please take a picture')
  app.phone.controls.comeBack('camera', 'App ended')
  app.send(takeQuestionPicture)
  await app.services.saved()
  await startApp()
  await until(() => String(app.read(getCurrentValue)).startsWith('data:image'))

  // One that comes late belongs to no other question.
  app.send(takeQuestionPicture, previousQuestion())
  await until(() => app.read(getNotification))
  expect(app.read(getNotification)).toMatchObject({ props: { id: 'driver.photo.notSent' } })
  expect(app.read(getCurrentValue)).toBeUndefined()
})
