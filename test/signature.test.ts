import { expect, test } from 'vitest'
import { rateDriver, setSelectedConsignee } from '../src/route/actions'
import {
  getConsigneesFromSelectedStop,
  getSelectedStopId,
  getSelectedStopSignatureById,
} from '../src/route/selectors'
import { confirmSignature } from '../src/stopService/pages/signature/sign'
import { consigneeStoppedSigning, pushNavigation } from '../src/ui/actions'
import { app, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, drive, edit, isSent, leave, linesOf, received } from './visit'

startEachTestAnew()

const PICTURE = `data:image/png;base64,${btoa('drawn')}`
const SHA256_OF_DRAWN = '8b6df8c11847ada8266bad5b8737f94c208c411a3ebe18e27aad31bfb7eb8767'

const sign = () =>
  app.send(pushNavigation('FeedbackPage'), consigneeStoppedSigning(PICTURE), confirmSignature)

test('the customer signs for what is delivered, and again when that changes', async () => {
  simulator.control.configure({ mandatorySignature: true })
  const [stop] = await drive('Duende', 'La Puerta')
  const [lager] = linesOf(stop)
  await arriveAndLook()
  edit(lager, { quantity1: 6 })
  sign()
  await until(() => isSent() && lager?.actualSize1 === 6)

  edit(lager, { quantity1: 5 })
  leave()
  const hasText = (id: string) => app.read(({ notification }) => JSON.stringify(notification).includes(id))
  await until(() => hasText('stop.signature.changed'))
  expect(app.read(getSelectedStopSignatureById)).toBe('')
  expect(app.page()).not.toBe('StopListPage')
  sign()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(lager?.actualSize1).toBe(5)
  expect(received('sendStopSignature')).toHaveLength(2)
})

test('a signature that is given without a network arrives once, with whoever is new at the customer’s', async () => {
  // Two stops at one address, which are served together.
  const stops = await drive('Trébol')
  await arriveAndLook()
  await until(isSent)
  const stopId = app.read(getSelectedStopId)
  const known = app.read(getConsigneesFromSelectedStop).length

  app.phone.controls.setOnline(false)
  app.send(rateDriver(4, stopId), setSelectedConsignee(stopId, 'Zoë Smith-Jones', 'Night shift', true))
  sign()
  // A second tap has nothing left to sign.
  app.send(confirmSignature)
  expect(app.page()).not.toBe('FeedbackPage')
  expect(app.read(getSelectedStopSignatureById)).toBe(PICTURE)
  await app.services.saved()
  await startApp()
  await until(isSent)

  const signature = {
    name: 'Zoë Smith-Jones - Night shift',
    rating: 4,
    comment: '',
    hashCode: SHA256_OF_DRAWN,
    file: { content: expect.stringContaining(btoa('drawn')) },
  }
  expect(stops).toMatchObject([{ signature }, { signature }])
  expect(received('sendStopSignature')).toHaveLength(2)
  expect(stops[0].location?.consignees).toContainEqual(
    expect.objectContaining({ name: 'Zoë Smith-Jones', jobTitle: 'Night shift' }),
  )
  expect(app.read(getConsigneesFromSelectedStop)).toHaveLength(known + 1)

  // By now that's an old acquaintance.
  sign()
  await until(() => received('sendStopSignature').length === 4)
  expect(received('sendConsignee')).toHaveLength(1)
})
