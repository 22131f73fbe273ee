import type { NotificationMessage } from '../../server/operations/notifications'
import { isRecord } from '../../util/record'

/** A push may bring the whole notification, or no more than its id. */
export type PushMessage = Partial<NotificationMessage>

/** What can't be read says nothing. */
export function decodePushMessage(message: unknown): PushMessage {
  try {
    const text = atob(String(message))
    const said = JSON.parse(text.slice(Math.max(text.indexOf('{'), 0)))
    return isRecord(said) ? said : {}
  } catch {
    return {}
  }
}

const bySequence = ({ sequence: a = 0 }: PushMessage, { sequence: b = 0 }: PushMessage) => a - b

/** Those that nobody has handled yet, in their order and each once. Some have no number. */
export function takeNew<Message extends PushMessage>(
  messages: readonly Message[],
  lastSequence: number,
): readonly Message[] {
  const byId = new Map(messages.map(message => [String(message.id), message]))
  return [...byId.values()]
    .filter(({ sequence }) => !sequence || sequence > lastSequence)
    .toSorted(bySequence)
}

/** The new ones that follow the last handled one without a gap: the server is asked for all after them. */
export const takeNext = (messages: readonly PushMessage[], lastSequence: number): readonly PushMessage[] =>
  messages
    .filter(({ sequence }) => sequence)
    .filter(({ sequence }, place) => sequence === lastSequence + 1 + place)

export const getHighestSequence = (messages: readonly PushMessage[], lastSequence: number): number =>
  Math.max(lastSequence, ...messages.map(({ sequence = 0 }) => sequence))

/** What a notification is about, by the ids that its content names. */
export function getNamedIds({ content }: PushMessage): readonly string[] {
  try {
    const { id, body = { id } } = JSON.parse(content ?? '{}')
    return [body.id ?? []].flat().map(String)
  } catch {
    return []
  }
}
