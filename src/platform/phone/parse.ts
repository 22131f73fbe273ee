import { isRecord, type PlainRecord } from '../../util/record'
import type { DeviceInfo, Position, ScannedCode } from './calls'
import type { IntegrationMessage } from './integration'

// What comes from the phone is a record or its JSON text.

function toRecord(answer: unknown): PlainRecord | undefined {
  try {
    const value = typeof answer === 'string' ? JSON.parse(answer) : answer
    return isRecord(value) ? value : undefined
  } catch {
    return undefined
  }
}

function demandRecord(answer: unknown): PlainRecord {
  const record = toRecord(answer)
  if (!record) throw new Error(`The phone gave no record but ${JSON.stringify(answer)}`)
  return record
}

/** Numbers stay text: a long one would lose its last digits. Some codes end with a line end. */
export const toScannedCode = (text: string): ScannedCode => toRecord(text) ?? text.trim()

export const toPosition = (answer: unknown): Position => ({
  latitude: 0,
  longitude: 0,
  ...demandRecord(answer),
})

export const toDeviceInfo = (answer: unknown): DeviceInfo => ({
  uuid: '',
  version: '',
  platform: '',
  model: '',
  ...demandRecord(answer),
})

export function toText(answer: unknown): string {
  if (typeof answer !== 'string' || !answer) throw new Error('The phone gave no text')
  return answer
}

/** Nothing when no other app has left a message. */
export function toIntegrationMessage(answer: unknown): IntegrationMessage | undefined {
  const message = toRecord(answer)
  if (!Array.isArray(message?.orderNumbers)) return message
  const orderNumbers = message.orderNumbers.map(entry => (isRecord(entry) ? entry.orderNumber : entry))
  return { ...message, orderNumbers }
}
