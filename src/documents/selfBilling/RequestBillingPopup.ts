import { hasPendingRequests } from '../../calls/connectivity/selectors'
import { createTextDialog } from '../../frame/TextDialog'
import { addSelfBillingStopRequest } from '../../route/actions'
import { requestBillingPopupActions } from '../../ui/actions'

/** The last question before the company bills itself what is missing on the truck, or left over. */
export const RequestBillingPopup = createTextDialog({
  title: state => (hasPendingRequests(state) ? 'request.loading.popup.title' : 'selfBilling.title'),
  text: state => (hasPendingRequests(state) ? 'request.loading.popup.subtitle' : 'selfBilling.message'),
  positive: { label: 'general.button.confirm', send: addSelfBillingStopRequest() },
  negative: { label: 'general.button.cancel', send: requestBillingPopupActions.closePopUp() },
  cancel: requestBillingPopupActions.closePopUp(),
})
