import { ask, get, type Operations, post, type ServerCall } from '../operation'
import type { Id, Ref, StoredFile } from '../records'

/** A phone remembers its last number longer than this server its memory, so the numbers go on from there. */
function messagesAfter({ data, params }: ServerCall) {
  const { pushKey = '', sequence } = params
  const known = Number(sequence)
  data.lastSequences[pushKey] = Math.max(known, data.lastSequences[pushKey] ?? 0)
  return data.notifications.filter(
    message => message.pushKey === pushKey && message.sequence > known && !message.acknowledged,
  )
}

const messagesIn = ({ data, body }: ServerCall<readonly Id[]>) =>
  data.notifications.filter(({ id }) => body.includes(id))

const FROM_SEQUENCE = '/NotificationMessage/Retrieve/ByPushKey/:pushKey/FromSequence/:sequence'

interface SentPhoto {
  pictureInformation: { photoAlbum: { key: string } }
  file: StoredFile
}

const addPhoto = ({ data, body }: ServerCall<SentPhoto>) => {
  data.submissions.photos.push({ album: body.pictureInformation.photoAlbum, file: body.file })
}

const addAlbum = ({ data, body }: ServerCall<{ key: string; user: Ref; route: Ref }>) => {
  data.submissions.photos.push({ album: body })
}

const photo = (path: string) => post(path, addPhoto, ['pictureInformation', 'file'])
const photosWithAlbum = [photo('/Photo/Stop/WithAlbum'), photo('/Photo/Route/WithAlbum')]

/** Messages to the phone, and what the phone hands in. */
export const messageOperations = {
  retrieveNotificationFromSequence: [
    get(`${FROM_SEQUENCE}/ModuleKey/:module`, messagesAfter),
    get(FROM_SEQUENCE, messagesAfter),
  ],
  retrieveNotificationMessages: ask('/NotificationMessage/In', messagesIn),
  ackNotificationMessages: ask<readonly Id[]>('/NotificationMessage/Ack', call => {
    for (const message of messagesIn(call)) message.acknowledged ??= call.now
  }),
  uploadPhoto: photosWithAlbum,
  uploadPhotoForNewerServers: photosWithAlbum,
  uploadPhotoForOlderServers: photo('/Photo/:albumKey'),
  createPhotoAlbum: [post('/PhotoAlbum/Stop/Create', addAlbum), post('/PhotoAlbum/Route/Create', addAlbum)],
  submitSurveyApplied: post('/SurveyApplied', ({ data, body }) => {
    data.submissions.surveys.push(body)
  }),
} satisfies Operations
