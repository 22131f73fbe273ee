import { isSelfBillingForwarded } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { showPage } from '../../ui/actions'
import { hasSelfBillingDocuments } from './documents'

/** Once it's billed, only the paper is left to do. */
export const openSelfBilling: Sendable<RootState> = ({ state }) => {
  if (!isSelfBillingForwarded(state)) return showPage('SelfBillingPage')
  return hasSelfBillingDocuments(state) ? showPage('SelfBillingPrinterPage') : []
}
