import { requestApiCall } from '../calls/connectivity/actions'
import {
  FETCH_APPROVAL_REQUEST_CONFIGURATION,
  FETCH_HOS_SERVICE_TYPE_DAYS_LIST,
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_USER_CONFIGURATION,
  hosTypesSelectionActions,
  OUTDATED_CONFIGURATION,
  RESET_CONFIGURATION_REDUCER_STATE,
} from '../configuration/actions'
import { requestConfiguration } from '../configuration/requestConfiguration'
import {
  getActiveHosTypeId,
  getGlobalConfiguration,
  getMapConfiguration,
  getUserConfiguration,
  isConfigurationOutdated,
} from '../configuration/selectors'
import { FETCH_DRIVER_STATUS } from '../driver/actions'
import { getId, getOrganizationId } from '../driver/selectors'
import { LOAD } from '../persistence/actions'
import { hasValidSession } from '../session/security/selectors'
import type { Now, RootState } from '../store/state'
import { latest, type Routine, together } from '../store/watch'

/** An app that was ended before all had come asks again. */
const isIncomplete = (state: RootState) =>
  isConfigurationOutdated(state) ||
  [getUserConfiguration, getGlobalConfiguration, getMapConfiguration].some(
    getRecord => Object.keys(getRecord(state)).length === 0,
  )

/** Once the driver's rules are known. */
function requestHosTypeDays({ state }: Now) {
  const activeHosTypeId = getActiveHosTypeId(state)
  if (activeHosTypeId === undefined) return
  return requestApiCall(
    'fetchHosServiceTypeDaysList',
    { activeHosTypeId, ignoreLoadingFeedback: true, isNeeded: true },
    FETCH_HOS_SERVICE_TYPE_DAYS_LIST,
  )
}

export const configurationRoutine = [
  latest(
    LOAD,
    () =>
      ({ state }) =>
        hasValidSession(state) && getId(state) !== undefined && isIncomplete(state)
          ? requestConfiguration()
          : undefined,
  ),
  together(
    [
      FETCH_DRIVER_STATUS.SUCCEEDED,
      FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED,
      FETCH_USER_CONFIGURATION.SUCCEEDED,
    ],
    () => requestHosTypeDays,
    { restart: [RESET_CONFIGURATION_REDUCER_STATE, OUTDATED_CONFIGURATION] },
  ),
  latest(hosTypesSelectionActions.FINISH_ITEM_SELECTING, () => requestHosTypeDays),
  latest(FETCH_DRIVER_STATUS.SUCCEEDED, () => ({ state }) => {
    const id = getOrganizationId(state)
    return id === undefined
      ? undefined
      : requestApiCall(
          'fetchApprovalRequestConfiguration',
          { id, ignoreLoadingFeedback: true, isNeeded: true },
          FETCH_APPROVAL_REQUEST_CONFIGURATION,
        )
  }),
] satisfies Routine
