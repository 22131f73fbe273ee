/** A restriction of a field; `attr` is a path that may lead through related records and lists. */
export interface Condition {
  attr?: string
  eq?: unknown
  neq?: unknown
  gt?: unknown
  in?: readonly unknown[]
  isNull?: boolean
  matchMode?: 'ANYWHERE' | 'EXACT'
  and?: readonly Condition[]
  or?: readonly Condition[]
}

export interface QueryBody {
  criteriaChain?: readonly Condition[]
  sort?: readonly { attr: string; type: 'ASC' | 'DESC' }[]
}

export interface Criteria {
  /** Paths of the fields that the answer shall hold. */
  filters?: readonly string[]
  firstResult?: number
  maxResults?: number
}

type Fields = Readonly<Record<string, unknown>>

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null

/** All values at a path; a list on the way stands for each of its elements. */
function valuesAt(value: unknown, path: readonly string[]): readonly unknown[] {
  if (Array.isArray(value)) return value.flatMap(element => valuesAt(element, path))
  const [field, ...rest] = path
  if (field === undefined) return value === undefined || value === null ? [] : [value]
  return isRecord(value) ? valuesAt(value[field], rest) : []
}

/** Ids come as numbers from the app and as text in addresses. */
const isSame = (a: unknown, b: unknown) => String(a) === String(b)

const contains = (text: unknown, part: unknown) =>
  String(text).toLowerCase().includes(String(part).toLowerCase())

/** Numbers by size, all else as text: dates are ISO texts. */
const compare = (a: unknown, b: unknown) =>
  typeof a === 'number' && typeof b === 'number' ? a - b : String(a) < String(b) ? -1 : isSame(a, b) ? 0 : 1

function holds(record: unknown, condition: Condition): boolean {
  const { and, or, attr } = condition
  if (and) return and.every(inner => holds(record, inner))
  if (or) return or.length === 0 || or.some(inner => holds(record, inner))
  if (attr === undefined) return true
  const values = valuesAt(record, attr.split('.'))
  if (condition.isNull !== undefined) return (values.length === 0) === condition.isNull
  if (condition.in) return values.some(value => condition.in?.some(option => isSame(value, option)))
  if (condition.neq !== undefined) return !values.some(value => isSame(value, condition.neq))
  if (condition.gt !== undefined) return values.some(value => compare(value, condition.gt) > 0)
  if (condition.eq === undefined) return true
  const matches = condition.matchMode === 'ANYWHERE' ? contains : isSame
  return values.some(value => matches(value, condition.eq))
}

/** The records that a query finds, whole. */
function find<Item extends object>(records: readonly Item[], { criteriaChain, sort }: QueryBody): Item[] {
  const found = records.filter(record => criteriaChain?.every(group => holds(record, group)) ?? true)
  return found.sort((a, b) => {
    for (const { attr, type } of sort ?? []) {
      const path = attr.split('.')
      const order = compare(valuesAt(a, path)[0], valuesAt(b, path)[0])
      if (order !== 0) return type === 'DESC' ? -order : order
    }
    return 0
  })
}

/** Whether a record holds all that an example holds, related records included. */
export const isLike = (record: unknown, example: unknown): boolean =>
  isRecord(example)
    ? isRecord(record) && Object.entries(example).every(([field, value]) => isLike(record[field], value))
    : isSame(record, example)

/** The asked fields of each record and, below a related record, of that one. An empty shape takes it whole. */
type Shape = Map<string, Shape>

function shapeOf(paths: readonly string[]): Shape {
  const shape: Shape = new Map()
  for (const path of paths) {
    let level = shape
    for (const field of path.split('.')) {
      const next = level.get(field) ?? new Map()
      level.set(field, next)
      level = next
    }
  }
  return shape
}

/**
 * A terse server leaves out what is empty, and what nobody asked for. Others send null for what is empty, and unasked
 * an empty list for each list, and these fields.
 */
const ALWAYS_SENT = [
  'returned',
  'canceled',
  'redelivered',
  'actualStart',
  'actualComplete',
  'alternativeKey',
  'visibleToDriver',
]

const unasked = (value: Fields): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(value).flatMap(([field, inner]) =>
      Array.isArray(inner) ? [[field, []]] : ALWAYS_SENT.includes(field) ? [[field, inner]] : [],
    ),
  )

const isEmpty = (value: unknown) => value === undefined || (Array.isArray(value) && value.length === 0)

function cut(value: unknown, shape: Shape, isTerse: boolean): unknown {
  if (Array.isArray(value)) return value.map(element => cut(element, shape, isTerse))
  if (!isRecord(value) || shape.size === 0) return value
  const result = isTerse ? {} : unasked(value)
  for (const [field, inner] of shape) {
    if (field === '*') {
      for (const [name, plain] of Object.entries(value)) if (!isRecord(plain)) result[name] = plain
    } else if (!isEmpty(value[field])) {
      result[field] = cut(value[field], inner, isTerse)
    } else if (!isTerse) {
      result[field] = value[field] ?? null
    }
  }
  return result
}

/** A record or list with the asked fields; without any, whole. "*" stands for all plain fields. */
export const project = (value: unknown, paths: readonly string[] | undefined, isTerse: boolean): unknown =>
  paths ? cut(value, shapeOf(paths), isTerse) : value

export function query(
  records: readonly object[],
  body: QueryBody,
  { filters, firstResult = 0, maxResults = Number.POSITIVE_INFINITY }: Criteria,
  isTerse: boolean,
) {
  return project(find(records, body).slice(firstResult, firstResult + maxResults), filters, isTerse)
}
