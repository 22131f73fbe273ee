import { requestPluginCall } from '../../calls/phone/actions'
import { getId } from '../../driver/selectors'
import {
  CAMERA,
  CAMERA_GET_PICTURE_FUNCTION,
  THUMBNAIL_FUNCTION,
  THUMBNAIL_PLUGIN,
} from '../../platform/phone/calls'
import { getServer } from '../../session/settings/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { announcePopNavigation, popNavigation, pushNavigation } from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { randomText } from '../../util/randomText'
import { CREATE_THUMBNAIL, enqueuePhotosUpload, SEND_PHOTOS, TAKE_PICTURE } from './actions'
import { getPhotoPlace, getSelectedPhotos, hasUnsentPhotos } from './selectors'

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

function sendAlbum({ state }: Now) {
  const driverId = getId(state)
  const { albumKey, description = '', created = false } = getSelectedPhotos(state)
  return [
    driverId === undefined || !albumKey
      ? []
      : enqueuePhotosUpload({
          ...getPhotoPlace(state),
          driverId,
          albumKey,
          description,
          isNewAlbum: !created,
          home: getServer(state),
        }),
    isInAlbum(state) ? popNavigation() : [],
  ]
}

const THUMBNAIL = { folderName: 'velmora', quality: 100, width: 120, height: 90 }

export const photoAlbumRoutine = [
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
  latest(SEND_PHOTOS, () => sendAlbum),
] satisfies Routine
