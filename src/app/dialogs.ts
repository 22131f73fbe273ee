import type { ComponentType } from 'react'
import { ClearQueuePopup } from '../frame/dialogs/ClearQueuePopup'
import { isSendingBeforeRouteEnds, QueueProcessingPopup } from '../frame/dialogs/QueueProcessingPopup'
import { RequestLoadingErrorPopup } from '../frame/dialogs/RequestLoadingErrorPopup'
import { RequestLoadingPopup } from '../frame/dialogs/RequestLoadingPopup'
import { FinishHosPopup } from '../hours/dialogs/FinishHosPopup'
import { HosCountdownPopup } from '../hours/dialogs/HosCountdownPopup'
import { StartDutyPopup } from '../hours/dialogs/StartDutyPopup'
import { StartHosPopup } from '../hours/dialogs/StartHosPopup'
import { OnBoardPopup } from '../login/onboarding/OnBoardPopup'
import { InstructionsPopup } from '../stopService/dialogs/InstructionsPopup'
import type { RootState } from '../store/state'
import {
  assignmentPopUpSelectors,
  bulkStopCancellationPopupSelectors,
  clearQueuePopupSelectors,
  countdownPopupSelectors,
  finishHosPopupSelectors,
  getStartDutyPopupVisible,
  hosCountdownPopupSelectors,
  instructionsPopupSelectors,
  onBoardPopupSelectors,
  reopenRoutePopupSelectors,
  requestLoadingErrorPopupSelectors,
  requestLoadingPopupSelectors,
  startHOSPopUpSelectors,
} from '../ui/selectors'
import { BulkStopCancellationPopup } from '../workflow/dialogs/BulkStopCancellationPopup'
import { CountdownPopup } from '../workflow/dialogs/CountdownPopup'
import { ReopenRoutePopup } from '../workflow/dialogs/ReopenRoutePopup'
import { RouteAssignmentPopup } from '../workflow/dialogs/RouteAssignmentPopup'

/** It comes back when the driver is told nothing else. */
const isRunningEventShown = (state: RootState) =>
  startHOSPopUpSelectors.isVisible(state) &&
  !requestLoadingPopupSelectors.isVisible(state) &&
  !requestLoadingErrorPopupSelectors.isVisible(state)

/** The dialogs that can open over any page. Each is there only while its condition holds. */
export const dialogs: readonly (readonly [isOpen: (state: RootState) => boolean, Dialog: ComponentType])[] = [
  [assignmentPopUpSelectors.isVisible, RouteAssignmentPopup],
  [bulkStopCancellationPopupSelectors.isVisible, BulkStopCancellationPopup],
  [clearQueuePopupSelectors.isVisible, ClearQueuePopup],
  [finishHosPopupSelectors.isVisible, FinishHosPopup],
  [hosCountdownPopupSelectors.isVisible, HosCountdownPopup],
  [isRunningEventShown, StartHosPopup],
  [requestLoadingErrorPopupSelectors.isVisible, RequestLoadingErrorPopup],
  [requestLoadingPopupSelectors.isVisible, RequestLoadingPopup],
  [onBoardPopupSelectors.isVisible, OnBoardPopup],
  [isSendingBeforeRouteEnds, QueueProcessingPopup],
  [reopenRoutePopupSelectors.isVisible, ReopenRoutePopup],
  [getStartDutyPopupVisible, StartDutyPopup],
  [instructionsPopupSelectors.isVisible, InstructionsPopup],
  [countdownPopupSelectors.isVisible, CountdownPopup],
]
