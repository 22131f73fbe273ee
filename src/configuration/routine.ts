import type { Now, RootState } from '../app/modules'
import { LOAD } from '../app/persistence/actions'
import { FETCH_DRIVER_STATUS } from '../driver/actions'
import { getId, getOrganizationId } from '../driver/selectors'
import { requestApiCall } from '../server/connectivity/actions'
import { hasValidSession } from '../session/security/selectors'
import { latest, type Routine, together } from '../store/watch'
import {
  FETCH_APPROVAL_REQUEST_CONFIGURATION,
  FETCH_HOS_SERVICE_TYPE_DAYS_LIST,
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_USER_CONFIGURATION,
  hosTypesSelectionActions,
  RESET_CONFIGURATION_REDUCER_STATE,
} from './actions'
import { requestConfiguration } from './requestConfiguration'
import {
  getActiveHosTypeId,
  getGlobalConfiguration,
  getMapConfiguration,
  getUserConfiguration,
} from './selectors'

/** An app that was ended before all had come asks again. */
const isIncomplete = (state: RootState) =>
  [getUserConfiguration, getGlobalConfiguration, getMapConfiguration].some(
    getRecord => Object.keys(getRecord(state)).length === 0,
  )

/** Once the driver's rules are known. */
function requestHosTypeDays({ state }: Now) {
  const activeHosTypeId = getActiveHosTypeId(state)
  if (activeHosTypeId === undefined) return
  return requestApiCall(
    'fetchHosServiceTypeDaysList',
    { activeHosTypeId, ignoreLoadingFeedback: true },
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
    { restart: [RESET_CONFIGURATION_REDUCER_STATE] },
  ),
  latest(hosTypesSelectionActions.FINISH_ITEM_SELECTING, () => requestHosTypeDays),
  latest(FETCH_DRIVER_STATUS.SUCCEEDED, () => ({ state }) => {
    const id = getOrganizationId(state)
    return id === undefined
      ? undefined
      : requestApiCall(
          'fetchApprovalRequestConfiguration',
          { id, ignoreLoadingFeedback: true },
          FETCH_APPROVAL_REQUEST_CONFIGURATION,
        )
  }),
] satisfies Routine
