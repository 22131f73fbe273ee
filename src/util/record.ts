export type PlainRecord = Readonly<Record<string, unknown>>

export const isRecord = (value: unknown): value is PlainRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** For names that come from outside: by "constructor" or "__proto__" one would get more than the record's own. */
export const readOwn = <Value>(record: Readonly<Record<string, Value>>, name = ''): Value | undefined =>
  Object.hasOwn(record, name) ? record[name] : undefined
