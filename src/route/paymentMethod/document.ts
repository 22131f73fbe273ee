import type { Entity } from '../../server/schemas'

type PaymentMethod = Pick<Entity<'paymentMethods'>, 'documentMask'>

/** Hides what the method's mask says of a document number. A mask that can't be read hides nothing. */
export function maskDocument(number: string, { documentMask }: PaymentMethod): string {
  if (!documentMask) return number
  try {
    const [, hidden, shown] = number.match(new RegExp(documentMask)) ?? []
    return hidden === undefined || shown === undefined ? number : '*'.repeat(hidden.length) + shown
  } catch {
    return number
  }
}
