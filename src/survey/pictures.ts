/*
 * Takes a photo as the answer to the current survey question. The camera request goes out as an
 * action carrying the question's number, and the routine picks up its outcome, shrinks and reads
 * the picture, and stores it as the answer or shows an error.
 */
import { requestPluginCall } from '../calls/phone/actions'
import { services } from '../calls/services'
import {
  CAMERA,
  CAMERA_GET_PICTURE_FUNCTION,
  FILE_OPEN_FILE_FUNCTION,
  FILE_READ,
  THUMBNAIL_FUNCTION,
  THUMBNAIL_PLUGIN,
} from '../platform/phone/calls'
import type { Phone } from '../platform/phone/phone'
import { call } from '../store/effects'
import type { Sendable } from '../store/sendable'
import { every, type Routine } from '../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { changeAnswerValue, TAKE_QUESTION_PICTURE } from './actions'
import { getQuestionNumber } from './selectors'

/** Opens the camera for the question on screen. */
export const takeQuestionPicture: Sendable = ({ state }) =>
  requestPluginCall(
    CAMERA,
    CAMERA_GET_PICTURE_FUNCTION,
    { number: getQuestionNumber(state) },
    TAKE_QUESTION_PICTURE,
  )

/** Small enough to travel with the answers. */
const SIZE = { folderName: 'velmora', quality: 70, width: 800, height: 600 }

async function readSmall(phone: Phone, uri: string) {
  const small = await phone.call(THUMBNAIL_PLUGIN, THUMBNAIL_FUNCTION, { options: { ...SIZE, uri } })
  // If shrinking fails, the original picture is read.
  const filePath = small.status === 'succeeded' ? small.data : uri
  const read = await phone.call(FILE_READ, FILE_OPEN_FILE_FUNCTION, { filePath })
  // Empty text stands for a failed read; the routine below treats it as no picture.
  return read.status === 'succeeded' ? read.data : ''
}

const tellFailure = notice('driver.photo.notSent', NOTIFICATION_TYPE_ERROR)

export const pictureRoutine = [
  every(TAKE_QUESTION_PICTURE.SUCCEEDED, function* ({ payload: { args, data } }) {
    // Reading takes time, so the number is compared only afterwards, against the state of that
    // moment. A picture asked for at question 3 is dropped with the error notice if question 4 is
    // on screen by then.
    const picture = yield* call(readSmall, (yield* services()).phone, data)
    // Who has gone on meanwhile sees another question.
    return ({ state }) =>
      picture && getQuestionNumber(state) === args.number ? changeAnswerValue(picture) : tellFailure
  }),
  every(TAKE_QUESTION_PICTURE.FAILED, () => tellFailure),
] satisfies Routine
