/** "addConsigneePopup" gives "ADD_CONSIGNEE_POPUP". */
export const toUpperSnakeCase = (name: string): string =>
  name.replace(/([a-z0-9])([A-Z])/g, '$1_$2').toUpperCase()

/** What a scanned code holds: numbers are texts too. */
export const toText = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined
