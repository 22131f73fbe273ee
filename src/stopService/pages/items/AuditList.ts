import { auditActions } from '../../audit/actions'
import { auditSelectors } from '../../audit/selectors'
import { createProductList } from './ProductList'

/** What was put on the truck, for the driver to check before the route begins. */
export const AuditList = createProductList({
  itemCheckingActions: auditActions,
  itemCheckingSelectors: auditSelectors,
  isChecked: true,
  keepDataOnUnmount: true,
})
