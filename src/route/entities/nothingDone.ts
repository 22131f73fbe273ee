import type { Order } from '../records'
import { REASON_CODE_KINDS } from '../rules/reasonCodes'
import { getFirstActualSize, mapSizes } from '../rules/sizes'

/** What was delivered, picked up and damaged when nothing was. */
export const NO_DONE_SIZES = mapSizes(['actualSize', 'actualPickupSize', 'damagedSize'], () => 0)
type DoneSizes = typeof NO_DONE_SIZES

const REASONS = REASON_CODE_KINDS.map(kind => `${kind}ReasonCode` as const)
/** Why it was less, or more, and who said so. */
const NOTES = [...REASONS, 'fromIntegration', 'byPlan'] as const
const fill = <Field extends string, Value>(fields: readonly Field[], value: Value) =>
  Object.fromEntries(fields.map(field => [field, value])) as { readonly [Each in Field]: Value }
export const NOTHING_SAID = fill(NOTES, undefined)
/** Nor has anybody said anything of it. */
export const NOTHING_DONE = { ...NO_DONE_SIZES, ...NOTHING_SAID }
/** Why nothing came with an earlier visit says nothing of the next one. */
export const isOfEarlierVisit = (item: Partial<Order>): boolean =>
  Boolean(item.shortReasonCode || item.fromIntegration) && getFirstActualSize(item) === 0
const fillDone = <Value>(value: Value) =>
  fill([...(Object.keys(NO_DONE_SIZES) as (keyof DoneSizes)[]), ...NOTES], value)
/** Fields to lay over a record before it's merged. Undefined: the phone keeps the value that it has … */
export const UNSAID_DONE = fillDone(undefined)
/** … and null: the phone deletes its value. */
export const FORGOTTEN_DONE = fillDone(null)
