import type { ArgsOf } from '../server/callServer'
import type { LoggedInDriver } from '../server/operations/driver'

/** The driver has used up the numbers of invoices as far as this one. */
export type UsedSequence = ArgsOf<'updateDriverSequence'>

const toNumber = (text = '') => Number(text.replace(/\D/g, ''))

/**
 * The office's word on where the driver's invoices go on, unless it hasn't heard yet of numbers that were used on this
 * phone: then the later one counts, as the driver may have used others on another phone.
 */
export function withUsedSequence(driver: LoggedInDriver, unsent: UsedSequence | undefined): LoggedInDriver {
  if (!unsent || unsent.driverId !== driver.id) return driver
  const { udf } = unsent
  return toNumber(udf.value) > toNumber(driver.udfs?.[udf.id]?.value)
    ? { ...driver, udfs: { ...driver.udfs, [udf.id]: udf } }
    : driver
}

/** Not all companies number invoices by driver. */
export const hasInvoiceSequence = ({ udfs = {} }: LoggedInDriver): boolean =>
  Object.values(udfs).some(({ key }) => key === 'DRIVERSEQ')
