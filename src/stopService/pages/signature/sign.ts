import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { pushItem } from '../../../calls/queue/actions'
import {
  joinConsigneeLocation,
  SEND_CONSIGNEE,
  SEND_STOP_SIGNATURE,
  setSelectedConsigneeAsOld,
} from '../../../route/actions'
import { nextId } from '../../../route/entities/nextId'
import { getConsigneeLabel } from '../../../route/rules/consignee'
import {
  getActiveRouteId,
  getAllConsignees,
  getLocationIdBySelectedStop,
  getSelectedStopConsigneeById,
  getSelectedStopFeedbackCommentById,
  getSelectedStopId,
  getSelectedStopKeys,
  getSelectedStopRateStarIndexById,
  getSignatureFilename,
  UNRATED_FEEDBACK,
} from '../../../route/selectors'
import type { Sendable } from '../../../store/sendable'
import { consigneeStoppedSigning, popNavigation, resetDataAddConsigneePopup } from '../../../ui/actions'
import { getConsigneeSignature, isOnPage } from '../../../ui/selectors'
import { dataUrlToBytes } from '../../../util/dataUrl'

/** Who signed for the first time is known at the customer's from now on. */
const introduceConsignee: Sendable = ({ state }) => {
  const { name = '', jobTitle = '', isNew } = getSelectedStopConsigneeById(state)
  const locationId = getLocationIdBySelectedStop(state)
  if (!isNew || locationId === undefined) return
  const id = nextId(getAllConsignees(state))
  return [
    pushItem('sendConsignee', { jobTitle, name, location: { id: locationId } }, SEND_CONSIGNEE, true),
    setSelectedConsigneeAsOld(getSelectedStopId(state)),
    joinConsigneeLocation(locationId, { jobTitle, name, id }),
  ]
}

/** The drawing becomes the stop's signature, together with what the customer thinks of the delivery. */
export const confirmSignature: Sendable = ({ state, now }) => {
  const fileRaw = getConsigneeSignature(state)
  const routeId = getActiveRouteId(state)
  if (!fileRaw || routeId === undefined) return
  const rating = getSelectedStopRateStarIndexById(state)
  return [
    consigneeStoppedSigning(),
    pushItem(
      'sendStopSignature',
      {
        routeId,
        signatureHashCode: bytesToHex(sha256(dataUrlToBytes(fileRaw))),
        stopKeys: getSelectedStopKeys(state),
        stopId: getSelectedStopId(state),
        consigneeValue: getConsigneeLabel(getSelectedStopConsigneeById(state)),
        filename: getSignatureFilename(state, Date.parse(now)),
        fileRaw,
        comment: getSelectedStopFeedbackCommentById(state),
        ...(rating !== UNRATED_FEEDBACK && { rating }),
      },
      SEND_STOP_SIGNATURE,
      true,
    ),
    introduceConsignee,
    resetDataAddConsigneePopup(),
    isOnPage(state, 'FeedbackPage') ? popNavigation() : [],
  ]
}
