import type { SizeKind } from '../route/records'
import { mapSizes, SLOTS } from '../route/rules/sizes'
import type { NewOrder } from '../server/operations/orders'
import { sum } from '../util/decimal'
import { randomText } from '../util/randomText'

type NewLine = Omit<NewOrder['lineItems'][number], 'id' | 'key' | 'lineItemID'>

/** An order that's made on the phone. Its quantities are those of its lines. */
export function createOrder(
  lines: readonly NewLine[],
  kinds: readonly SizeKind[],
  withKeys: boolean,
): NewOrder {
  const createKey = () => (withKeys ? { key: randomText(10) } : {})
  const units = lines.flatMap(line =>
    SLOTS.flatMap(slot => {
      const unit = line[`size${slot}AliasConfig`]
      return unit ? [[`size${slot}AliasConfig`, unit]] : []
    }),
  )
  return {
    ...createKey(),
    number: randomText(10),
    newOrder: true,
    ...mapSizes(kinds, (kind, slot) => sum(lines.map(line => line[`${kind}${slot}`]))),
    ...Object.fromEntries(units),
    lineItems: lines.map(line => ({
      ...createKey(),
      lineItemID: randomText(8),
      ...mapSizes(kinds, () => 0),
      ...line,
    })),
  }
}
