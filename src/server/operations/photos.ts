import { timeText } from '../../platform/clock'
import { isFailed } from '../http'
import { isTooOld, type Operation, path } from '../operation'
import type { Id } from '../records'
import { withFile } from './multipart'

interface Album {
  readonly driverId: Id
  readonly routeId: Id
  /** 0 or absent: the album is the route's own. */
  readonly stopId?: Id
  readonly stopKey?: string
  readonly albumKey: string
  readonly description?: string
}

interface PhotoUpload extends Album {
  /** The server doesn't have the album yet. */
  readonly isNewAlbum?: boolean
  /** The photo as a data URL. */
  readonly photoContent: string
}

const levelOf = ({ stopId }: Album) => (stopId ? 'Stop' : 'Route')

const stopOf = ({ stopId, stopKey }: Album) => stopId && { stop: { key: stopKey } }

const form = (photo: PhotoUpload, album: object, takenAt: number) => {
  const { albumKey, driverId, routeId, stopId, photoContent } = photo
  const fileName = [albumKey, routeId, ...(stopId ? [stopId] : []), takenAt].join('_')
  return withFile(
    'pictureInformation',
    { photoAlbum: { key: albumKey, user: { id: driverId }, ...album } },
    photoContent,
    `${fileName}.jpg`,
  )
}

const uploadPhotoForNewerServers: Operation<PhotoUpload, unknown> = ({ send, clock }, photo) => {
  const now = clock.now()
  const album = {
    route: { id: photo.routeId },
    ...(photo.isNewAlbum && { description: photo.description, time: timeText(now) }),
    ...stopOf(photo),
  }
  return send({ method: 'POST', path: `/Photo/${levelOf(photo)}/WithAlbum`, body: form(photo, album, now) })
}

const createPhotoAlbum: Operation<Album, unknown> = ({ send, clock }, album) =>
  send({
    method: 'POST',
    path: `/PhotoAlbum/${levelOf(album)}/Create`,
    body: {
      key: album.albumKey,
      user: { id: album.driverId },
      description: album.description,
      time: timeText(clock.now()),
      route: { id: album.routeId },
      ...stopOf(album),
    },
  })

const uploadPhotoForOlderServers: Operation<PhotoUpload, unknown> = ({ send, clock }, photo) =>
  send({ method: 'POST', path: path`/Photo/${photo.albumKey}`, body: form(photo, {}, clock.now()) })

/** Older servers want the album first. */
const uploadPhoto: Operation<PhotoUpload, unknown> = async (server, photo) => {
  const answer = await uploadPhotoForNewerServers(server, photo)
  if (!isFailed(answer) || !isTooOld(answer.error)) return answer
  const album = await createPhotoAlbum(server, photo)
  return isFailed(album) ? album : uploadPhotoForOlderServers(server, photo)
}

export const photoOperations = {
  uploadPhoto,
  uploadPhotoForNewerServers,
  uploadPhotoForOlderServers,
  createPhotoAlbum,
}
