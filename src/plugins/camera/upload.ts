import { requestApiCall, SERVER_ON } from '../../calls/connectivity/actions'
import { requestPluginCall } from '../../calls/phone/actions'
import { pushPluginItem } from '../../calls/queue/actions'
import { QUEUE_REACTIVATION_INTERVAL_MS } from '../../calls/queue/constants'
import { LOAD } from '../../persistence/actions'
import { FILE_DELETE, FILE_OPEN_FILE_FUNCTION, FILE_READ } from '../../platform/phone/calls'
import { COMPLETE_ROUTE } from '../../route/actions'
import { PHOTO_UPLOAD_TIMEOUT_MS } from '../../server/callNames'
import type { Id } from '../../server/records'
import { LOGIN } from '../../session/security/actions'
import { read, send, wait } from '../../store/effects'
import type { Now } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import {
  DELETE_PHOTOS_FROM_MEMORY,
  ENQUEUE_PHOTOS_UPLOAD,
  LOAD_BINARY_STRING_FROM_FILE,
  PHOTO_UPLOADED,
  resetReducerState,
} from './actions'
import { findAlbum } from './reducer'
import { getNextPhoto, getPhotoPaths, getWaitingPhoto } from './selectors'

/**
 * Photos go one by one, each in its turn between the writes: a hundred of them neither fill the phone's memory nor hold
 * up what happens at the stops.
 */
function readNextPhoto({ state }: Now) {
  const photo = getNextPhoto(state)
  return photo && pushPluginItem(FILE_READ, FILE_OPEN_FILE_FUNCTION, photo, LOAD_BINARY_STRING_FROM_FILE)
}

const upload =
  (filePath: string, photoContent: string) =>
  ({ state }: Now) => {
    const photo = getWaitingPhoto(state, filePath)
    if (!photo) return
    // The file is gone.
    if (!photoContent) return { type: PHOTO_UPLOADED.CANCELLED, payload: { args: photo } }
    return requestApiCall(
      'uploadPhoto',
      { ...photo, photoContent, ignoreLoadingFeedback: true, isQueueAction: true },
      PHOTO_UPLOADED,
      PHOTO_UPLOAD_TIMEOUT_MS,
    )
  }

/** What is worth another try still waits. Of the rest the driver must know. */
function* goOnAfterFailure(filePath: string) {
  if (yield* read(getWaitingPhoto, filePath)) yield* wait(QUEUE_REACTIVATION_INTERVAL_MS)
  else yield* send(notice('driver.photo.notSent', NOTIFICATION_TYPE_ERROR))
  return readNextPhoto
}

const deleteFiles = (paths: readonly string[]) =>
  paths.length > 0
    ? requestPluginCall(FILE_DELETE, FILE_OPEN_FILE_FUNCTION, { paths }, DELETE_PHOTOS_FROM_MEMORY)
    : []

/** The route is over. Photos that still wait keep their files until they're with the server. */
const forgetAlbums =
  (routeId: Id) =>
  ({ state }: Now) => [
    deleteFiles(getPhotoPaths(state, routeId).filter(path => !getWaitingPhoto(state, path))),
    resetReducerState(routeId),
  ]

export const photoUploadRoutine = [
  latest(
    [LOAD, SERVER_ON, LOGIN.SUCCEEDED, ENQUEUE_PHOTOS_UPLOAD, PHOTO_UPLOADED.SUCCEEDED],
    () => readNextPhoto,
  ),
  every(LOAD_BINARY_STRING_FROM_FILE.SUCCEEDED, ({ payload: { args, data } }) => upload(args.filePath, data)),
  latest(
    [
      LOAD_BINARY_STRING_FROM_FILE.FAILED,
      PHOTO_UPLOADED.FAILED,
      PHOTO_UPLOADED.DEQUEUED,
      PHOTO_UPLOADED.CANCELLED,
    ],
    ({ payload: { args } }) => goOnAfterFailure(args.filePath),
  ),
  every(
    PHOTO_UPLOADED.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        findAlbum(state.camera, args) ? undefined : deleteFiles([args.filePath]),
  ),
  every(COMPLETE_ROUTE.SUCCEEDED, ({ payload: { args } }) => forgetAlbums(args.routeId)),
] satisfies Routine
