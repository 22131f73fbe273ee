import { expect, it } from 'vitest'
import { canceledReasonsActions } from '../src/configuration/actions'
import { selectStop, syncRoute } from '../src/route/actions'
import { getDocumentBillingAppliedRules, getPendingStops } from '../src/route/selectors'
import { askForEndingReason } from '../src/stopService/endings/reasons'
import {
  forroPopupActions,
  pendingPrintStopPopupActions,
  pushNavigation,
  showPage,
  updateCountdownPopup,
} from '../src/ui/actions'
import { forroPopupSelectors, pendingPrintStopPopupSelectors } from '../src/ui/selectors'
import { acceptNextStop, chooseOtherStop, goToStop } from '../src/workflow/nextStop/suggestNextStop'
import { app, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, deliver, drive, isSent, leave, reasonId, received } from './visit'

startEachTestAnew()

const isAsked = () => app.read(forroPopupSelectors.isVisible)
const getSuggested = () => app.read(forroPopupSelectors.getData).stop?.key
const getFirst = () => app.read(getPendingStops)[0]?.key
const answers = () =>
  received('informNextStop').map(({ body }) => (body as { suggestionConfirmed: string }).suggestionConfirmed)

/** Leaves the first of three stops, and hears which comes next. Nobody hurries: tests count down from one second. */
async function hearNextStop() {
  simulator.control.suggestNextStops(true)
  await drive('Ancla', 'Duende', 'Puerta')
  await arriveAndLook()
  deliver()
  await until(isSent)
  leave()
  await until(isAsked)
  app.send(updateCountdownPopup(30))
}

it.each([
  ['takes', () => app.send(acceptNextStop), 'ACCEPTED'],
  ["doesn't answer", () => app.send(updateCountdownPopup(0)), 'AUTOMATIC'],
] as const)('a driver who %s it goes to the suggested stop', async (_, answer, confirmed) => {
  await hearNextStop()
  const suggested = getSuggested()
  answer()
  await until(() => !isAsked() && isSent())
  expect([answers(), getFirst()]).toEqual([[confirmed], suggested])
})

it('a driver who knows better chooses the next stop, also after the app was killed', async () => {
  await hearNextStop()
  await app.services.saved()
  await startApp()
  await until(isAsked)
  app.send(chooseOtherStop)
  expect(app.page()).toBe('ReorderStopsPage')
  const other = app.read(getPendingStops).at(-1)?.key ?? ''
  app.send(goToStop(other))
  await until(isSent)
  expect([answers(), getFirst(), app.page()]).toEqual([['REFUSED'], other, 'StopListPage'])
})

it('asks after a restart where it was ended before it could ask, and only there', async () => {
  await hearNextStop()
  app.send(forroPopupActions.closePopUp())
  await app.services.saved()
  await startApp()
  await until(isAsked)
  app.send(acceptNextStop)
  await until(isSent)
  await app.services.saved()
  await startApp()
  await new Promise(resolve => setTimeout(resolve, 200))
  expect([isAsked(), answers()]).toEqual([false, ['ACCEPTED']])
})

it('takes back what it said when the office takes the stop away', async () => {
  await hearNextStop()
  const suggested = route().stops.find(({ key }) => key === getSuggested())
  simulator.control.removeStop(suggested?.id ?? 0)
  await until(() => !isAsked())
  expect(answers()).toEqual([])
  expect(getFirst()).not.toBe(suggested?.key)
})

it('lets nobody choose among stops that the office took away', async () => {
  await hearNextStop()
  app.send(chooseOtherStop)
  for (const { id, actualDeparture } of [...route().stops]) {
    if (!actualDeparture) simulator.control.removeStop(id)
  }
  app.send(syncRoute())
  await until(() => app.page() === 'StopListPage')
})

it('suggests another stop when the office has added one and changed what comes next', async () => {
  simulator.control.suggestNextStops(true)
  const [stop] = await drive('Ancla', 'Duende', 'Puerta')
  await until(isSent)
  Object.assign(stop, { actualSequenceNum: 1, actualDeparture: new Date().toISOString() })
  simulator.control.addStop()
  await until(isAsked)
  expect(getSuggested()).toBe(getFirst())
  expect(getSuggested()).not.toBe(stop.key)
})

it('asks only when the papers of a canceled stop are out of the way', async () => {
  simulator.control.suggestNextStops(true)
  simulator.control.configure({ allowDocumentsByDriver: true, enableVLDriverNextStop: true })
  await drive('Ancla', 'Duende', 'Puerta')
  await until(() => app.read(getDocumentBillingAppliedRules).length > 0)
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  app.send(
    pushNavigation('StopArrivalDetailsPage'),
    askForEndingReason('CanceledReasonSelectionPage'),
    canceledReasonsActions.toggleReasonSelection(reasonId('CancelCode', 'ROAD')),
    canceledReasonsActions.finishItemSelecting(),
  )
  await until(() => app.read(pendingPrintStopPopupSelectors.isVisible) && isSent())
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(isAsked()).toBe(false)
  app.send(pendingPrintStopPopupActions.closePopUp(), showPage('StopListPage'))
  await until(isAsked)
})
