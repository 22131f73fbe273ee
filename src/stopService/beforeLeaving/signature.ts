import { getMandatorySignature } from '../../configuration/selectors'
import {
  getSelectedStopSignatureById,
  getSelectedStopSignatureReasonCodeId,
  isSelectedStopSpecial,
} from '../../route/selectors'
import { pushNavigation } from '../../ui/actions'
import type { PendingAction } from './pendingAction'

export const signature: PendingAction = {
  name: 'signature',
  label: 'stop.signature',
  open: pushNavigation('FeedbackPage'),
  isNeeded: getMandatorySignature,
  isDone: state =>
    Boolean(getSelectedStopSignatureById(state) || getSelectedStopSignatureReasonCodeId(state)) ||
    isSelectedStopSpecial(state),
}
