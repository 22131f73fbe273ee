import { getNormalPriorityRequests } from '../../calls/queue/selectors'
import { isStopInProgress } from '../../route/rules/stopStatus'
import { getActiveRouteId, getSelectedStop, getSelectedStopId, hasStartedRoute } from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { getServer } from '../../session/settings/selectors'
import { isSameServer } from '../../session/settings/serverAddress'
import type { RootState } from '../../store/state'
import { LOAD_BINARY_STRING_FROM_FILE, type PhotoPlace } from './actions'
import { findAlbum, type PhotoAlbum } from './reducer'

const getCameraObject = ({ camera }: RootState) => camera.pictures

export const canTakePictures = (state: RootState): boolean => hasStartedRoute(state) && isLoggedIn(state)

/** Photos taken now are the stop's while the driver serves one, else the route's. */
export function getPhotoPlace(state: RootState): PhotoPlace {
  const routeId = getActiveRouteId(state) ?? 0
  const stop = getSelectedStop(state)
  if (!isStopInProgress(stop)) return { routeId, stopId: 0, stopKey: stop.key }
  // A stop made on the phone may have got another id since.
  const albums = Object.entries(getCameraObject(state)[routeId]?.stops ?? {})
  const [id] = albums.find(([, { stopKey }]) => stopKey === stop.key) ?? []
  return { routeId, stopId: Number(id ?? getSelectedStopId(state)), stopKey: stop.key }
}

const NO_ALBUM: Partial<PhotoAlbum> = {}
export const getSelectedPhotos = (state: RootState): Partial<PhotoAlbum> =>
  findAlbum(state.camera, getPhotoPlace(state)) ?? NO_ALBUM

/** The driver has still to decide about some photos of the album. */
export const hasUnsentPhotos = (state: RootState): boolean =>
  Object.entries(getSelectedPhotos(state).photos ?? {}).some(
    ([filePath, isSent]) => !isSent && !getWaitingPhoto(state, filePath),
  )

const pathsOf = ({ photos, thumbnails }: PhotoAlbum) => [...Object.keys(photos), ...thumbnails]

/** Where all the photos of a route lie on the phone. */
export function getPhotoPaths(state: RootState, routeId = getActiveRouteId(state) ?? 0): readonly string[] {
  const { album, stops = {} } = getCameraObject(state)[routeId] ?? {}
  return [...(album ? [album] : []), ...Object.values(stops)].flatMap(pathsOf)
}

/** Until the server has it, or refuses it for good. */
export const getWaitingPhoto = ({ camera }: RootState, filePath: string) =>
  camera.waiting.find(photo => photo.filePath === filePath)

const isBeingRead = (state: RootState) =>
  getNormalPriorityRequests(state).some(
    ({ args }) => args.actions.SUCCEEDED === LOAD_BINARY_STRING_FROM_FILE.SUCCEEDED,
  )

/** The photo to send next: none while another one is on its way. */
export function getNextPhoto(state: RootState) {
  if (!isLoggedIn(state) || state.camera.isUploading || isBeingRead(state)) return undefined
  const server = getServer(state)
  return state.camera.waiting.find(({ home = server }) => isSameServer(home, server))
}
