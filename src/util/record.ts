export type PlainRecord = Readonly<Record<string, unknown>>

export const isRecord = (value: unknown): value is PlainRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
