/** A whole number, however many digits the text has. */
const readNumber = (text: string): bigint => BigInt(text.replace(/\D/g, '') || 0)

const lettersOf = (text: string) => text.replace(/[^a-z]/gi, '')

/** Each driver has letters of their own, and the numbers that go with them. */
export const isSameOrLater = (invoice: string, other: string): boolean =>
  !other || (lettersOf(invoice) === lettersOf(other) && readNumber(invoice) >= readNumber(other))

/**
 * The invoice after this one: its letters stay, and its number grows by one and keeps its length. `sequence` is the
 * number alone, which the office keeps for the driver.
 */
export function getNextInvoiceNumber(current: string) {
  const letters = lettersOf(current)
  const sequence = String(readNumber(current) + 1n).padStart(current.length - letters.length, '0')
  return { number: letters + sequence, sequence }
}

/** The form that lies under this one: its last digits stand together, or the driver types the number. */
export function getNextPrePrintedNumber(current: string): string {
  const number = readNumber(current)
  const place = /\d/.test(current) ? current.lastIndexOf(String(number)) : -1
  if (place < 0) return current
  return current.slice(0, place) + String(number + 1n) + current.slice(place + String(number).length)
}
