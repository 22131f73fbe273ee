import { createTextDialog } from '../frame/TextDialog'
import { resetDataToChangePayments } from '../route/actions'
import { acceptHeldEdits } from '../stopService/items/checkedPrices'
import type { Now } from '../store/state'
import { fixAmountsPopup, pushNavigation, replaceNavigation } from '../ui/actions'
import { isOnPage } from '../ui/selectors'

const page = 'MultiplePaymentMethodsPage'
/** The way back leads to the goods, not to an edit that is over. */
const openPage = ({ state }: Now) =>
  isOnPage(state, 'EditItemDetailsPage') ? replaceNavigation(page) : pushNavigation(page)

/** The edit counts, with payments that fit it: who goes back from the page has nothing to type again. */
export const correctPayments = [acceptHeldEdits, fixAmountsPopup.closePopUp(), openPage]
/** The edit doesn't count. */
export const dropEdit = [resetDataToChangePayments(), fixAmountsPopup.closePopUp()]

/** What the customer has to pay has changed since it was paid. */
export const FixAmountsPopup = createTextDialog({
  title: 'multiplePaymentsPopup.button.correctDifference',
  text: 'multiplePaymentsPopup.amountDiference',
  positive: {
    label: 'multiplePaymentsPopup.button.correctDifference',
    send: correctPayments,
  },
  negative: { label: 'general.button.cancel', send: dropEdit },
  cancel: dropEdit,
})
