import { expect, test, vi } from 'vitest'
import { FAILURES } from '../simulator/failures'
import { pushPluginItem } from '../src/calls/queue/actions'
import { FILE_OPEN_FILE_FUNCTION, FILE_READ } from '../src/platform/phone/calls'
import {
  changeAlbumDescription,
  LOAD_BINARY_STRING_FROM_FILE,
  sendPhotos,
} from '../src/plugins/camera/actions'
import { takePicture } from '../src/plugins/camera/album'
import { getPhotoPaths, getPhotoPlace, getSelectedPhotos } from '../src/plugins/camera/selectors'
import { completeRouteIfPossible } from '../src/route/actions'
import { leavePhotoAlbumPopupActions, popNavigation } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import { leavePhotoAlbumPopupSelectors } from '../src/ui/selectors'
import { app, device, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { arriveAndLook, deliver, drive, isSent, leave } from './visit'

startEachTestAnew()

const photosOf = () => Object.entries(app.read(getSelectedPhotos).photos ?? {})
const countUploaded = () => photosOf().filter(([, isUploaded]) => isUploaded).length
const thumbnails = () => app.read(getSelectedPhotos).thumbnails ?? []

async function takePhotos(count: number) {
  const goal = photosOf().length + count
  for (let photo = 0; photo < count; photo++) app.send(takePicture(photo > 0))
  await until(() => photosOf().length === goal && thumbnails().length === goal)
}
const describeAlbum = (text: string) =>
  app.send(({ state }) => {
    const { routeId, stopId } = getPhotoPlace(state)
    return changeAlbumDescription(text, routeId, stopId)
  })

const uploaded = () =>
  simulator.data.submissions.photos as { album: Record<string, unknown>; file: { content: string } }[]

/** The pictures that lie on the phone. */
const files = async (paths: readonly string[]) =>
  (await Promise.all(paths.map(path => device.storage.read(path)))).filter(Boolean)

async function dieAndComeBack() {
  await app.services.saved()
  await startApp()
}

test('photos taken without a network arrive once, and leave the phone with the route', async () => {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  await until(isSent)
  app.phone.controls.setOnline(false)
  await takePhotos(3)
  expect(app.pages()).toMatch(/[^>]+ > PhotoAlbumPage$/)
  describeAlbum('Broken pallet')
  app.send(sendPhotos(), sendPhotos())
  expect(app.page()).toBe('StopArrivalItemDetailsPage')
  const paths = app.read(getPhotoPaths)
  expect(JSON.stringify(app.store.getState().camera)).not.toContain('data:')

  await dieAndComeBack()
  await until(() => countUploaded() === 3)
  const album = {
    description: 'Broken pallet',
    stop: { key: stop.key },
    key: expect.stringMatching(/^\w{30}$/),
  }
  expect(uploaded()).toMatchObject([{ album }, { album }, { album }])
  expect(new Set(uploaded().map(({ file }) => file.content)).size).toBe(3)
  expect(new Set(uploaded().map(({ album }) => album.key)).size).toBe(1)
  expect(await files(paths)).toHaveLength(6)

  deliver()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  simulator.control.delay('uploadPhoto', 200)
  await takePhotos(2)
  const late = app.read(getPhotoPaths).filter(path => !paths.includes(path))
  app.send(sendPhotos(), completeRouteIfPossible())
  await until(() => app.read(getPhotoPaths).length === 0)
  expect(await files(paths)).toEqual([])
  // Those that the server doesn't have yet.
  expect((await files(late)).length).toBeGreaterThan(0)
  await until(() => uploaded().length === 5)
  await vi.waitFor(async () => expect(await files(late)).toEqual([]), 5000)
  expect(uploaded()[4]?.album).not.toHaveProperty('stop')
})

test('a photo that the server refuses holds up no other, and the driver hears of it', async () => {
  await drive('Duende')
  await takePhotos(3)
  simulator.control.refuse('uploadPhoto', FAILURES['no permission'])
  app.send(sendPhotos())
  await until(() => countUploaded() === 2)
  expect(photosOf()[0]).toMatchObject([expect.anything(), false])
  expect(app.read(getNotification)).toMatchObject({ props: { id: 'driver.photo.notSent' } })

  // When the server fails over it, the session is lost and the app dies, nobody need do anything.
  simulator.control.refuse('uploadPhoto', FAILURES['server error'])
  app.send(sendPhotos())
  await until(() => simulator.received.some(({ status }) => status === 500))
  await until(() => !app.store.getState().camera.isUploading)
  simulator.control.expireSessions()
  await dieAndComeBack()
  await until(() => countUploaded() === 3)
  expect(uploaded()).toHaveLength(3)
})

test('a photo that an older app left in the queue is sent too', async () => {
  await drive('Duende')
  await takePhotos(1)
  const [filePath = ''] = app.read(getPhotoPaths)
  const place = app.read(getPhotoPlace)
  const photo = { ...place, filePath, driverId: 1, albumKey: 'old', description: '', isNewAlbum: true }
  app.send(pushPluginItem(FILE_READ, FILE_OPEN_FILE_FUNCTION, photo, LOAD_BINARY_STRING_FROM_FILE))
  await until(() => countUploaded() === 1)
  expect(uploaded()).toMatchObject([{ album: { key: 'old' } }])
})

test('coming back without a picture leaves the album, unless photos wait there for a decision', async () => {
  await drive('Duende')
  const { controls } = app.phone
  controls.comeBack('camera', 'Go back')
  app.send(takePicture())
  await until(() => app.page() === 'PhotoAlbumPage')
  await until(() => app.page() === 'StopListPage')

  await takePhotos(1)
  controls.pressBack()
  await until(() => app.read(leavePhotoAlbumPopupSelectors.isVisible))
  app.send(leavePhotoAlbumPopupActions.closePopUp(), popNavigation())
  controls.comeBack('camera', 'Go back')
  app.send(takePicture())
  await until(() => app.read(leavePhotoAlbumPopupSelectors.isVisible))
  expect(app.page()).toBe('PhotoAlbumPage')
})

test('a photo whose file the phone fails to read is read again', async () => {
  await drive('Duende')
  await takePhotos(1)
  app.phone.controls.failNext(FILE_READ, FILE_OPEN_FILE_FUNCTION)
  app.send(sendPhotos())
  await until(() => countUploaded() === 1)
})

test('a picture that the phone brings only after "Send" is sent too', async () => {
  await drive('Duende')
  app.send(takePicture(), sendPhotos())
  await until(() => countUploaded() === 1)
  expect(app.page()).toBe('StopListPage')
})

test('a picture is in the album for which it was taken, also when the phone ended the app meanwhile', async () => {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  await until(isSent)
  app.phone.controls.comeBack('camera', 'App ended')
  app.send(takePicture())
  await until(() => app.page() === 'PhotoAlbumPage')
  expect(photosOf()).toEqual([])
  await dieAndComeBack()
  await until(() => thumbnails().length === 1)
  expect(app.page()).toBe('PhotoAlbumPage')
  expect(app.read(getSelectedPhotos)).toMatchObject({ stopKey: stop.key })
  await dieAndComeBack()
  expect(photosOf()).toHaveLength(1)
})
