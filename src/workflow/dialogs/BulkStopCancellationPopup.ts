import { createTextDialog } from '../../frame/TextDialog'
import { BULK_STOP_CANCEL_ALL } from '../../route/actions'
import { getBulkStopCancel } from '../../route/selectors'
import { askForEndingReason } from '../../stopService/endings/reasons'
import type { RootState } from '../../store/state'
import { bulkStopCancellationPopupActions } from '../../ui/actions'

const isForAll = (state: RootState) => getBulkStopCancel(state) === BULK_STOP_CANCEL_ALL
const close = bulkStopCancellationPopupActions.closePopUp()

/** Before the driver says why the stops are cancelled. */
export const BulkStopCancellationPopup = createTextDialog({
  title: state => (isForAll(state) ? 'driver.cancel.all.stops' : 'driver.cancel.selected.stops'),
  text: state =>
    isForAll(state) ? 'arrive.with.pending.stops.warning' : 'driver.cancel.selected.stops.warning',
  positive: { label: 'general.button.ok', send: [askForEndingReason('CanceledReasonSelectionPage'), close] },
  negative: { label: 'general.button.cancel', send: close },
})
