import { requestPluginCall } from '../../calls/phone/actions'
import { performPluginCall } from '../../calls/phone/routine'
import { getId } from '../../driver/selectors'
import { LOAD } from '../../persistence/actions'
import {
  CAMERA,
  CAMERA_GET_LOST_PICTURE_FUNCTION,
  CAMERA_GET_PICTURE_FUNCTION,
  THUMBNAIL_FUNCTION,
  THUMBNAIL_PLUGIN,
} from '../../platform/phone/calls'
import { getServer } from '../../session/settings/selectors'
import { is } from '../../store/action'
import { next, read, send } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { announcePopNavigation, popNavigation, pushNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_POSITIVE, notice } from '../../ui/notification/actions'
import { isOnPage } from '../../ui/selectors'
import { randomText } from '../../util/randomText'
import { CREATE_THUMBNAIL, enqueuePhotosUpload, type PhotoPlace, SEND_PHOTOS, TAKE_PICTURE } from './actions'
import { findAlbum } from './reducer'
import { getPhotoPlace, hasUnsentPhotos } from './selectors'

/** Opens the camera. Whoever goes on with the album in which the driver already is prevents that it's opened. */
export const takePicture =
  (preventNavigation = false): Sendable =>
  ({ state }) =>
    requestPluginCall(
      CAMERA,
      CAMERA_GET_PICTURE_FUNCTION,
      { ...getPhotoPlace(state), albumKey: randomText(30), preventNavigation },
      TAKE_PICTURE,
    )

const isInAlbum = (state: RootState) => isOnPage(state, 'PhotoAlbumPage')

const openAlbum = ({ state }: Now) => (isInAlbum(state) ? undefined : pushNavigation('PhotoAlbumPage'))

/** The driver came back from the camera without a picture. */
const leaveAlbum = ({ state }: Now) => (hasUnsentPhotos(state) ? announcePopNavigation() : popNavigation())

const sendAlbum =
  (place: PhotoPlace) =>
  ({ state }: Now) => {
    const driverId = getId(state)
    const { albumKey, description = '', created = false } = findAlbum(state.camera, place) ?? {}
    if (driverId === undefined || !albumKey) return
    const album = { driverId, albumKey, description, isNewAlbum: !created, home: getServer(state) }
    return [
      enqueuePhotosUpload({ ...place, ...album }),
      notice('driver.photo.saved', NOTIFICATION_TYPE_POSITIVE),
    ]
  }

const closeAlbum = ({ state }: Now) => (isInAlbum(state) ? popNavigation() : undefined)

/** After a quick tap the phone may still have to bring a picture. It goes too, wherever the driver is by then. */
function* sendPictures() {
  yield* send([sendAlbum(yield* read(getPhotoPlace)), closeAlbum])
  const event = yield* next(TAKE_PICTURE.SUCCEEDED, TAKE_PICTURE.REQUESTED)
  return is(event, TAKE_PICTURE.SUCCEEDED) ? sendAlbum(event.payload.args) : undefined
}

const THUMBNAIL = { folderName: 'velmora', quality: 100, width: 120, height: 90 }

/** The phone may end the app while the camera is open, and keeps the picture for the next run. */
function* fetchLostPicture() {
  const { latestCall } = yield* read(({ camera }: RootState) => camera)
  if (!latestCall) return
  return yield* performPluginCall({ ...latestCall, functionName: CAMERA_GET_LOST_PICTURE_FUNCTION })
}

export const photoAlbumRoutine = [
  latest(LOAD, fetchLostPicture),
  latest(TAKE_PICTURE.REQUESTED, () => openAlbum),
  latest(TAKE_PICTURE.CANCELLED, ({ payload: { args } }) =>
    args.preventNavigation ? undefined : leaveAlbum,
  ),
  every(TAKE_PICTURE.SUCCEEDED, ({ payload: { args, data: uri } }) =>
    requestPluginCall(
      THUMBNAIL_PLUGIN,
      THUMBNAIL_FUNCTION,
      { ...args, options: { ...THUMBNAIL, uri } },
      CREATE_THUMBNAIL,
    ),
  ),
  latest(SEND_PHOTOS, sendPictures),
] satisfies Routine
