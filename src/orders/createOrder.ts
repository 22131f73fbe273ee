import { type SummedKind, sumChildSizes, sumInSlots } from '../route/rules/sizeSums'
import { mapSizes } from '../route/rules/sizes'
import type { NewOrder } from '../server/operations/orders'
import type { SizeAliasConfigs } from '../server/records'
import { randomText } from '../util/randomText'

type NewLine = Omit<NewOrder['lineItems'][number], 'id' | 'key' | 'lineItemID'> & SizeAliasConfigs

const unitsOf = (record: object) =>
  Object.entries(record).filter(([field, unit]) => field.endsWith('AliasConfig') && unit)

/** An order that's made on the phone. Its quantities are those of its lines, unit by unit. */
export function createOrder(
  lines: readonly NewLine[],
  kinds: readonly SummedKind[],
  withKeys: boolean,
): NewOrder {
  const createKey = () => (withKeys ? { key: randomText(10) } : {})
  const units = Object.fromEntries(unitsOf(sumChildSizes(Object.fromEntries(lines.flatMap(unitsOf)), lines)))
  return {
    ...createKey(),
    number: randomText(10),
    newOrder: true,
    ...sumInSlots(kinds, lines, units),
    ...units,
    lineItems: lines.map(line => ({
      ...createKey(),
      lineItemID: randomText(8),
      ...mapSizes(kinds, () => 0),
      ...line,
    })),
  }
}
