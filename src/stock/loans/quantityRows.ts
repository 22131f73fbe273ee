import type { ConsignedSkuInWork, SizeAlias, SizeSlot } from '../../route/records'
import { SLOTS } from '../../route/rules/sizes'
import type { SizeAliases, Sizes } from '../../server/records'

/** So many of one unit. */
interface QuantityRow {
  readonly slot: SizeSlot
  readonly quantity: number
  readonly unit?: SizeAlias
  /** Which others the driver may choose. */
  readonly units?: readonly SizeAlias[]
  readonly max?: number
}

type Loan = Partial<ConsignedSkuInWork>
/** What stands in the dialog and isn't confirmed yet. */
type Entered = Sizes & SizeAliases

/** Of an earlier loan as much can come back as was lent. */
export const getReturnedRows = (loan: Loan, entered: Entered): readonly QuantityRow[] =>
  SLOTS.flatMap(slot => {
    const max = loan[`plannedSize${slot}`] ?? 0
    const quantity = entered[`actualSize${slot}`] ?? loan[`actualSize${slot}`] ?? 0
    return max > 0 ? { slot, quantity, unit: loan[`size${slot}Alias`], max } : []
  })

/** No unit has two rows: one that was chosen in a row is gone from those below. */
export function getLentRows(
  loan: Loan,
  inCart: Loan,
  entered: Entered,
  units: readonly SizeAlias[],
): readonly QuantityRow[] {
  const rows: QuantityRow[] = []
  for (const slot of SLOTS) {
    const free = units.filter(unit => !rows.some(row => row.unit === unit))
    const wanted = [entered, inCart, loan].map(source => source[`size${slot}Alias`]?.id)
    const unit = wanted.flatMap(id => free.find(each => each.id === id) ?? [])[0] ?? free[0]
    const quantity = entered[`actualSize${slot}`] ?? inCart[`actualSize${slot}`] ?? 0
    if (unit) rows.push({ slot, quantity, unit, units: free })
  }
  return rows
}
