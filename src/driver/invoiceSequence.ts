import type { ArgsOf } from '../server/callServer'
import type { LoggedInDriver } from '../server/operations/driver'

/** The driver has used up the numbers of invoices as far as this one. */
export type UsedSequence = ArgsOf<'updateDriverSequence'>

const toNumber = (text = '') => Number(text.replace(/\D/g, ''))

/**
 * The office's word on where the driver's invoices go on, unless it hasn't heard yet of numbers that were used on this
 * phone: then the later one counts, as the driver may have used others on another phone.
 */
export function withUsedSequence(
  driver: LoggedInDriver,
  unsent: readonly UsedSequence[] = [],
): LoggedInDriver {
  const used = unsent.findLast(({ driverId }) => driverId === driver.id)?.udf
  const known = driver.udfs?.[used?.id ?? '']
  return used && toNumber(used.value) > toNumber(known?.value)
    ? { ...driver, udfs: { ...driver.udfs, [used.id]: used } }
    : driver
}

/** Not all companies number invoices by driver. */
export const hasInvoiceSequence = ({ udfs = {} }: LoggedInDriver): boolean =>
  Object.values(udfs).some(({ key }) => key === 'DRIVERSEQ')
