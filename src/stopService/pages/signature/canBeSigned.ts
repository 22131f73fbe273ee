import { isOnDuty } from '../../../driver/selectors'
import {
  getSelectedStopSignatureById,
  getSelectedStopSignatureReasonCodeId,
  isDetails,
} from '../../../route/selectors'
import type { RootState } from '../../../store/state'

/** The driver is on duty, and at the stop. */
export const isServing = (state: RootState): boolean => !isDetails(state) && isOnDuty(state)

/** Nobody has signed yet, nor refused to. */
export const canBeSigned = (state: RootState): boolean =>
  isServing(state) &&
  !getSelectedStopSignatureById(state) &&
  getSelectedStopSignatureReasonCodeId(state) === undefined
