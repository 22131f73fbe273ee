import { services } from '../../calls/services'
import { every, type Routine } from '../../store/watch'
import { findFault } from '../../util/expression'
import { FETCH_BILLING_APPLIED_RULE, FETCH_MOBILE_DOCUMENT_TEMPLATE } from '../actions'
import { findUnreadable } from '../rules/billingRules'

function* report(faults: readonly string[]) {
  const { reports } = yield* services()
  for (const fault of faults) reports.reportFault(new Error(fault))
}

/** What the phone can't read of the office's rules is passed over, and nobody at the stop would notice. */
export const documentsRoutine = [
  every(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, ({ payload: { data = [] } }) =>
    report(data.flatMap(rule => findUnreadable(rule).map(fault => `Billing rule ${rule.id}, ${fault}`))),
  ),
  every(FETCH_MOBILE_DOCUMENT_TEMPLATE.SUCCEEDED, ({ payload: { data = [] } }) =>
    report(
      data.flatMap(({ id, filter }) => {
        const fault = filter && findFault(filter, { stop: {} })
        return fault ? [`Mobile document ${id}, filter: ${fault}`] : []
      }),
    ),
  ),
] satisfies Routine
