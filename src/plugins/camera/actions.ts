import { createPlainActions } from '../../fragments/plainActions'
import type { ThumbnailOptions } from '../../platform/phone/calls'
import { createCallSet } from '../../server/callSet'
import type { Id } from '../../server/records'
import { createRequestActionSet } from '../../store/requestActionSet'

/** Whose album a photo belongs to. */
export interface PhotoPlace {
  readonly routeId: Id
  /** 0: the photos of the route itself. */
  readonly stopId: Id
  readonly stopKey?: string
}

interface PictureArgs extends PhotoPlace {
  /** Of the album, if there is none yet. */
  readonly albumKey: string
  /** The driver is in the album already, and stays there. */
  readonly preventNavigation?: boolean
}

interface PhotoUploadArgs extends PhotoPlace {
  readonly driverId: Id
  readonly albumKey: string
  readonly description: string
  /** The server doesn't have the album yet. */
  readonly isNewAlbum: boolean
  /** The server for which they were sent off. */
  readonly home?: string
}

/** A photo that the driver has sent off. */
export interface PhotoUpload extends PhotoUploadArgs {
  readonly filePath: string
}

const createSet = <Args, Data = undefined>(name: string) => createRequestActionSet<Args, Data>('camera', name)
const define = createPlainActions('camera')

export const TAKE_PICTURE = createSet<PictureArgs, string>('TAKE_PICTURE')
export const CREATE_THUMBNAIL = createSet<PictureArgs & { readonly options: ThumbnailOptions }, string>(
  'CREATE_THUMBNAIL',
)
export const LOAD_BINARY_STRING_FROM_FILE = createSet<PhotoUpload, string>('LOAD_BINARY_STRING_FROM_FILE')
export const PHOTO_UPLOADED = createCallSet<'uploadPhoto', PhotoUpload>('camera', 'PHOTO_UPLOADED')
export const DELETE_PHOTOS_FROM_MEMORY = createSet<{ readonly paths: readonly string[] }>(
  'DELETE_PHOTOS_FROM_MEMORY',
)

export const [CHANGE_ALBUM_DESCRIPTION, changeAlbumDescription] = define(
  'CHANGE_ALBUM_DESCRIPTION',
  (description: string, routeId: Id, stopId: Id) => ({ args: { description, routeId, stopId } }),
)
export const [ENQUEUE_PHOTOS_UPLOAD, enqueuePhotosUpload] = define(
  'ENQUEUE_PHOTOS_UPLOAD',
  (args: PhotoUploadArgs) => ({ args }),
)
export const [SEND_PHOTOS, sendPhotos] = define('SEND_PHOTOS')
/** Forgets the albums of a route that is over. */
export const [RESET_REDUCER_STATE, resetReducerState] = define('RESET_REDUCER_STATE', (routeId: Id) => ({
  routeId,
}))
