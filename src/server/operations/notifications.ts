import { recordsIn } from '../answers'
import { get, orOlder, path, post } from '../operation'
import type { Id } from '../records'

/** What the office tells the phone. */
export interface NotificationMessage {
  readonly id: Id
  /** Counts up per push key. */
  readonly sequence?: number
  readonly type?: string
  readonly action?: string
  /** JSON text. */
  readonly content?: string
}

interface Notifications {
  readonly notifications: readonly Id[]
}

interface Since {
  readonly pushKey: string
  readonly sequence: number
  readonly module: string
}

/** Nothing isn't the same as no messages: then the phone hasn't heard what its pushes are about. */
const asMessages = (answer?: readonly NotificationMessage[]) => answer && recordsIn(answer)

const since = ({ pushKey, sequence }: Since) =>
  path`/NotificationMessage/Retrieve/ByPushKey/${pushKey}/FromSequence/${sequence}`

export const notificationOperations = {
  retrieveNotificationFromSequence: orOlder(
    get((args: Since) => since(args) + path`/ModuleKey/${args.module}`, recordsIn<NotificationMessage>),
    get(since, recordsIn<NotificationMessage>),
  ),
  retrieveNotificationMessages: post(
    '/NotificationMessage/In',
    ({ notifications }: Notifications) => notifications,
    asMessages,
  ),
  ackNotificationMessages: post(
    '/NotificationMessage/Ack',
    ({ notifications }: Notifications) => notifications,
  ),
}
