import type { LoggedInDriver } from '../server/operations/driver'
import type { Table, Udf } from '../server/records'

/** As far as this one the numbers of invoices are used up, by the id of the driver. */
export type UsedSequences = Table<Udf>

const toNumber = (text = '') => Number(text.replace(/\D/g, ''))

/**
 * The office's word on where the driver's invoices go on, unless it hasn't heard yet of numbers that were used on this
 * phone: then the later one counts, as the driver may have used others on another phone.
 */
export function withUsedSequence(driver: LoggedInDriver, unsent: UsedSequences = {}): LoggedInDriver {
  const udf = unsent[driver.id]
  return udf && toNumber(udf.value) > toNumber(driver.udfs?.[udf.id]?.value)
    ? { ...driver, udfs: { ...driver.udfs, [udf.id]: udf } }
    : driver
}

/** Not all companies number invoices by driver. */
export const hasInvoiceSequence = ({ udfs = {} }: LoggedInDriver): boolean =>
  Object.values(udfs).some(({ key }) => key === 'DRIVERSEQ')
