import { createTextDialog } from '../../frame/TextDialog'
import { completeRouteIfPossible } from '../../route/actions'
import { pendingStockReportPopupActions } from '../../ui/actions'
import { printStockAtRouteEnd } from './printStockReport'

/** The last chance to take the stock on paper. */
export const PendingStockReportPopup = createTextDialog({
  title: 'driver.stockReport.printReport',
  text: 'driver.stockReport.messageBeforeRouteEnd',
  positive: { label: 'document.print', send: printStockAtRouteEnd },
  negative: { label: 'driver.stockReport.finishWithoutPrinting', send: completeRouteIfPossible() },
  cancel: pendingStockReportPopupActions.closePopUp(),
})
