/**
 * The digits of a text laid into a format such as "MM/dd/yyyy". A sign between them appears with the digit after
 * it, so that it never stands in the way of deleting.
 */
export function fillDateFormat(format: string, text: string): string {
  const digits = text.replace(/\D/g, '')
  let filled = ''
  let next = 0
  for (const place of format) {
    if (next === digits.length) break
    filled += /[a-z]/i.test(place) ? digits.charAt(next++) : place
  }
  return filled
}
