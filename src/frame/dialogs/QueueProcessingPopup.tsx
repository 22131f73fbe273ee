/*
 * Tells when the end of a route has to wait for the queue, and shows how far the sending has come.
 * The dialog only watches the queue's size; it sends nothing itself.
 */
import { useState } from 'react'
import { useIntl } from 'react-intl'
import { hasItemInQueue, queueSize } from '../../calls/queue/selectors'
import { Dialog } from '../../kit/Dialog'
import { Progress } from '../../kit/Progress'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { announcePopNavigation } from '../../ui/actions'

/** The route can end only once everything before has reached the server. */
export const isSendingBeforeRouteEnds = (state: RootState): boolean =>
  state.route.isArrivingDestinationOrCompletingRoute && hasItemInQueue(state)

export const QueueProcessingPopup = bind(
  { queueSize },
  // The way back ends the waiting, not the sending.
  { stopWaiting: announcePopNavigation },
)(({ queueSize, stopWaiting }) => {
  const { formatMessage } = useIntl()
  // Keeps the size from when the dialog opened; later renders don't change it.
  const [initialQueueSize] = useState(queueSize)
  // From 8 at first to 5 now, 3 are sent: 37 percent. Should the queue grow to 10, this is -2, and
  // the bar stays at 0.
  const sent = initialQueueSize - queueSize
  return (
    <Dialog
      title={formatMessage({ id: 'driver.queue.processing.title' })}
      text={formatMessage({ id: 'driver.queue.processing.message' })}
      onCancel={stopWaiting}
    >
      <Progress percent={Math.max(0, Math.floor((100 * sent) / initialQueueSize))} />
    </Dialog>
  )
})
