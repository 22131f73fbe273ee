import { isSelfBillingForwarded } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { showPage } from '../../ui/actions'
import { notice } from '../../ui/notification/actions'
import { hasSelfBillingDocuments } from './documents'
import { getUnansweredSelfBillingStop } from './entries'
import { pointOutChanges } from './pointOutChanges'

/** Once it's billed, only the paper is left to do. The stop may also have come with a reload, its answer never. */
export const openSelfBilling: Sendable = ({ state }) => {
  if (!isSelfBillingForwarded(state)) return showPage('SelfBillingPage')
  return [
    hasSelfBillingDocuments(state) ? showPage('SelfBillingPrinterPage') : notice('loader.nothing.found'),
    getUnansweredSelfBillingStop(state) ? pointOutChanges : [],
  ]
}
