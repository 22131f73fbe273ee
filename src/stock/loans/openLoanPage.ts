import { loanPackagingPageActions, setSkuCartData, toggleIsNewSkuLoanConfirmed } from '../../route/actions'
import { getSkusBeingConsignedCart } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { pushNavigation } from '../../ui/actions'

/** It begins with what the customer gets already. */
export const openLoanPage: Sendable = ({ state }) => [
  setSkuCartData(getSkusBeingConsignedCart(state)),
  toggleIsNewSkuLoanConfirmed(false),
  loanPackagingPageActions.resetReducerState(),
  pushNavigation('LoanContainerPage'),
]
