import type { Draft } from 'immer'
import { PLUGIN_CALL_REQUESTED, type PluginCall } from '../../calls/phone/actions'
import { RESET_QUEUE_REDUCER_STATE } from '../../calls/queue/actions'
import { CAMERA } from '../../platform/phone/calls'
import { prospectOf } from '../../server/apiError'
import type { Id } from '../../server/records'
import { createReducer, on } from '../../store/reducer'
import {
  CHANGE_ALBUM_DESCRIPTION,
  CREATE_THUMBNAIL,
  ENQUEUE_PHOTOS_UPLOAD,
  LOAD_BINARY_STRING_FROM_FILE,
  PHOTO_UPLOADED,
  type PhotoPlace,
  type PhotoUpload,
  RESET_REDUCER_STATE,
  TAKE_PICTURE,
} from './actions'

/** The pictures themselves are files of the phone: here stand only their addresses. */
export interface PhotoAlbum {
  readonly description: string
  /** Whether the server has them, by their addresses. */
  readonly photos: Readonly<Record<string, boolean>>
  readonly thumbnails: readonly string[]
  readonly stopKey?: string
  /** Empty until there is a photo. */
  readonly albumKey: string
  /** The server has the album, with its description. */
  readonly created: boolean
}

interface RouteAlbums {
  readonly album?: PhotoAlbum
  readonly stops?: Readonly<Record<Id, PhotoAlbum>>
}

interface WaitingPhoto extends PhotoUpload {
  /** How often the server or the phone failed over it. */
  readonly failures?: number
}

interface CameraState {
  /** By route. */
  readonly pictures: Readonly<Record<Id, RouteAlbums>>
  /** What the driver has sent off and the server doesn't have yet, in order. */
  readonly waiting: readonly WaitingPhoto[]
  /** One of them is on its way. */
  readonly isUploading: boolean
  /** What the latest picture is for: the phone may end the app before it's taken. */
  readonly latestCall?: PluginCall
}

/** So often a photo is tried over which the server or the phone fails. */
const TRIES = 5

const initialState: CameraState = { pictures: {}, waiting: [], isUploading: false }

type Albums = Pick<CameraState, 'pictures'>
type Place = Pick<PhotoPlace, 'routeId' | 'stopId'>

export const findAlbum = ({ pictures }: Albums, { routeId, stopId }: Place): PhotoAlbum | undefined =>
  stopId ? pictures[routeId]?.stops?.[stopId] : pictures[routeId]?.album

const createAlbum = (): Draft<PhotoAlbum> => ({
  description: '',
  photos: {},
  thumbnails: [],
  albumKey: '',
  created: false,
})

/** The album, which is made where there is none. */
function openAlbum({ pictures }: Draft<Albums>, { routeId, stopId }: Place): Draft<PhotoAlbum> {
  pictures[routeId] ??= {}
  const albums = pictures[routeId]
  if (!stopId) {
    albums.album ??= createAlbum()
    return albums.album
  }
  albums.stops ??= {}
  albums.stops[stopId] ??= createAlbum()
  return albums.stops[stopId]
}

/** A queued item says more than that. */
function withoutMarks(args: PhotoUpload): PhotoUpload {
  const { filePath, routeId, stopId, stopKey, driverId, albumKey, description, isNewAlbum } = args
  return { filePath, routeId, stopId, stopKey, driverId, albumKey, description, isNewAlbum }
}

const isOther =
  ({ filePath }: Pick<PhotoUpload, 'filePath'>) =>
  (photo: Pick<PhotoUpload, 'filePath'>) =>
    photo.filePath !== filePath

export const reducer = createReducer<CameraState>(
  initialState,
  on(PLUGIN_CALL_REQUESTED, (camera, call) => {
    if (call.pluginName === CAMERA) camera.latestCall = call
  }),
  on(TAKE_PICTURE.SUCCEEDED, (camera, { args, data }) => {
    const album = openAlbum(camera, args)
    album.photos[data] = false
    album.albumKey ||= args.albumKey
    if (args.stopId) album.stopKey ??= args.stopKey
  }),
  on(CREATE_THUMBNAIL.SUCCEEDED, (camera, { args, data }) => {
    if (findAlbum(camera, args)) openAlbum(camera, args).thumbnails.push(data)
  }),
  on(CHANGE_ALBUM_DESCRIPTION, (camera, { args }) => {
    openAlbum(camera, args).description = args.description
  }),

  // Photos that wait already go with the newest description.
  on(ENQUEUE_PHOTOS_UPLOAD, (camera, { args }) => {
    const unsent = Object.entries(findAlbum(camera, args)?.photos ?? {}).filter(([, isSent]) => !isSent)
    const photos = unsent.map(([filePath]) => ({ ...args, filePath }))
    camera.waiting = [...camera.waiting.filter(photo => photos.every(isOther(photo))), ...photos]
  }),
  on(LOAD_BINARY_STRING_FROM_FILE.SUCCEEDED, (camera, { args }) => {
    camera.isUploading = true
    // Older apps kept it only in the queue.
    if (camera.waiting.every(isOther(args))) camera.waiting.push(withoutMarks(args))
  }),
  on(PHOTO_UPLOADED.SUCCEEDED, (camera, { args }) => {
    camera.isUploading = false
    camera.waiting = camera.waiting.filter(isOther(args))
    if (!findAlbum(camera, args)) return
    const album = openAlbum(camera, args)
    album.created = true
    album.photos[args.filePath] = true
  }),
  on([PHOTO_UPLOADED.FAILED, LOAD_BINARY_STRING_FROM_FILE.FAILED], (camera, { args, error }, { type }) => {
    camera.isUploading = false
    const photo = camera.waiting.find(({ filePath }) => filePath === args.filePath)
    if (!photo) return
    // A phone that is put away meanwhile reads no file in time. One that is gone doesn't fail, but is empty.
    const prospect = type === LOAD_BINARY_STRING_FROM_FILE.FAILED ? 'unclear' : prospectOf(error)
    const failures = (photo.failures ?? 0) + (prospect === 'unclear' ? 1 : 0)
    const isWorthTrying = prospect === 'again' || (prospect === 'unclear' && failures < TRIES)
    // The others needn't wait for it.
    camera.waiting = [
      ...camera.waiting.filter(isOther(args)),
      ...(isWorthTrying ? [{ ...photo, failures }] : []),
    ]
  }),
  on([PHOTO_UPLOADED.CANCELLED, PHOTO_UPLOADED.DEQUEUED], (camera, { args, ...rest }) => {
    // With an error it's the announcement that the same call goes out again.
    if ('error' in rest) return
    camera.isUploading = false
    camera.waiting = camera.waiting.filter(isOther(args))
  }),
  on(RESET_QUEUE_REDUCER_STATE, camera => {
    camera.waiting = []
  }),
  on(RESET_REDUCER_STATE, ({ pictures }, { routeId }) => {
    delete pictures[routeId]
  }),
)

/** An upload dies with the app. */
export const toStored = ({ isUploading: _, ...camera }: CameraState): unknown => camera

declare module '../../store/state' {
  interface RootState {
    readonly camera: ReturnType<typeof reducer>
  }
}
