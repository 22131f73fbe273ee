import { expect, it } from 'vitest'
import { FAILURES } from '../simulator/failures'
import { pushItem } from '../src/calls/queue/actions'
import { selectStop, UNDELIVER_STOP } from '../src/route/actions'
import {
  getPendingStops,
  getSelectedStopConsignedSkus,
  getSelectedStopKeys,
  loanPackagingPageSelectors,
} from '../src/route/selectors'
import { confirmLoans, confirmQuantities, editReturned, lend } from '../src/stock/loans/editLoan'
import { openLoanPage } from '../src/stock/loans/openLoanPage'
import { changeLoanSkuPopupData } from '../src/ui/actions'
import { app, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, deliver, drive, isSent, leave, received } from './visit'

startEachTestAnew()

const unitNamed = (key: string) => {
  const unit = (simulator.data.lookups.SizeAlias ?? []).find(each => each.key === key)
  if (!unit) throw new Error(`No ${key}`)
  return unit
}

/** Ten crates for 2,500 were lent here before. */
async function lendAndTakeBack() {
  const [crate] = app.read(loanPackagingPageSelectors.getFilteredItems)
  if (!crate) throw new Error('No packaging')
  app.send(openLoanPage, lend(crate))
  app.send(changeLoanSkuPopupData({ actualSize1: 3, size2Alias: unitNamed('CS'), actualSize2: 1 }))
  app.send(confirmQuantities, confirmLoans)
  const earlier = app.read(getSelectedStopConsignedSkus).find(({ status }) => status !== 'NEW')
  if (!earlier) throw new Error('No loan')
  app.send(editReturned(earlier), changeLoanSkuPopupData({ actualSize1: 4 }), confirmQuantities)
  return { crate, earlier }
}

const LOANS = ['departStop', 'undeliverStop', 'addConsignedSku', 'resolveConsignedSku'] as const
const reported = () => received(...LOANS).map(({ call }) => call)

it('packaging that was lent and given back offline reaches the office once, with its value', async () => {
  await drive('Ancla', 'Palermo')
  await arriveAndLook()
  deliver()
  await until(isSent)
  app.phone.controls.setOnline(false)
  const { crate, earlier } = await lendAndTakeBack()
  leave()
  await until(() => app.page() === 'StopListPage')
  await app.services.saved()
  await startApp()
  await until(isSent)
  expect(reported()).toEqual(['departStop', 'addConsignedSku', 'resolveConsignedSku'])
  expect(route().consignedSkus.find(({ id }) => id === earlier.id)).toMatchObject({
    actualSize1: 4,
    amountReceived: 1000,
  })
  expect(route().consignedSkus.at(-1)).toMatchObject({
    sku: { id: crate.id },
    actualSize1: 3,
    size1Alias: { key: 'UN' },
    actualSize2: 1,
    size2Alias: { key: 'CS' },
    size3Alias: undefined,
  })
})

it('packaging is lent once, though the office refuses how the stop had ended', async () => {
  const [stop] = await drive('Ancla', 'Palermo')
  await arriveAndLook()
  await lendAndTakeBack()
  simulator.control.refuse('undeliverStop', FAILURES.conflict)
  app.send(({ state, now: actualDeparture }) => {
    const stopKeys = getSelectedStopKeys(state)
    const args = { routeId: route().id, stopKeys, actualDeparture, undeliverableCodeId: 1 }
    return pushItem('undeliverStop', args, UNDELIVER_STOP)
  })
  await until(isSent)
  await until(() => app.read(getPendingStops).some(({ key }) => key === stop.key))
  app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
  leave()
  await until(() => isSent() && stop.actualDeparture)
  expect(reported()).toEqual(['addConsignedSku', 'resolveConsignedSku', 'departStop'])
})
