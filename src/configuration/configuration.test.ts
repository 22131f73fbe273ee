import { describe, expect, it } from 'vitest'
import { createTestStore } from '../app/testStore'
import { fulfillApiCall } from '../calls/connectivity/actions'
import { load } from '../persistence/actions'
import type { ApprovalRequestConfiguration, ReasonRecord } from '../server/configurationRecords'
import type { RequestActionSet } from '../store/requestActionSet'
import type { RootState } from '../store/state'
import * as actions from './actions'
import * as configuration from './selectors'

/** What the app knows once the server has answered. */
function answered(...answers: readonly (readonly [RequestActionSet, unknown])[]): RootState {
  // A Friday.
  const { store } = createTestStore({ now: () => Date.parse('2024-05-31T12:00:00') })
  store.dispatch(load({}))
  for (const [set, data] of answers) store.dispatch(fulfillApiCall(set.SUCCEEDED, {}, data))
  return store.getState()
}

describe('the configuration', () => {
  it('has a default for what is missing, but not for what was sent empty', () => {
    const state = answered([
      actions.FETCH_USER_CONFIGURATION,
      {
        allowOver: true,
        driverCanAddNewStops: null,
        detailLevel: 2,
        defaultHoursOfServiceType: { id: 4, organization: { id: 1 } },
        color: 'not for the app',
      },
    ])
    expect(state.configuration.userConfiguration).toEqual({
      allowOver: true,
      driverCanAddNewStops: null,
      defaultHoursOfServiceType: { id: 4 },
    })
    expect(configuration.getAllowOver(state)).toBe(true)
    expect(configuration.getDriverCanAddNewStops(state)).toBeNull()
    expect(configuration.getPackagingLoanEnabled(state)).toBe(true)
    expect(configuration.detailLevelIsLineItem(state)).toBe(true)
  })

  it('has no unit where the server sends null for one', () => {
    const state = answered([
      actions.FETCH_GLOBAL_CONFIGURATION,
      { size1AliasConfig: null, size2AliasConfig: { id: 2, key: 'EA' } },
    ])
    expect(configuration.getGlobalConfigSizeAliases(state)).toEqual({ 1: {}, 2: { id: 2, key: 'EA' }, 3: {} })
  })

  it('offers each reason where it belongs, by its text', () => {
    const codes: ReasonRecord[] = [
      { id: 1, description: 'Wet', reasonCodeType: 'D', delivery: true, signature: true },
      { id: 2, reasonCodeType: 'S', signature: true },
      { id: 3, description: 'Broken', delivery: true, shorts: true },
      { id: 4, description: 'Absent', reasonCodeType: 'S', signature: true },
    ]
    const undeliverable: ReasonRecord[] = [
      { id: 1, description: 'Closed', type: 'B' },
      { id: 2, description: 'Refused', type: 'U' },
      { id: 3, description: 'Later', type: 'L' },
    ]
    const byId = (reasons: readonly ReasonRecord[]) =>
      Object.fromEntries(reasons.map(reason => [reason.id, reason]))
    const state = answered(
      [actions.FETCH_REASON_CODE_LIST, byId(codes)],
      [actions.FETCH_UNDELIVERABLE_CODE_LIST, byId(undeliverable)],
    )
    const ids = (select: (state: RootState) => readonly ReasonRecord[]) => select(state).map(({ id }) => id)
    expect(ids(configuration.getReasonCodeReasons)).toEqual([4, 3, 1, 2])
    expect(ids(configuration.getDeliveryReasonCodes)).toEqual([3, 1])
    expect(ids(configuration.getSignatureReasons)).toEqual([4, 2])
    expect(ids(configuration.getUndeliverableReasons)).toEqual([1, 2])
    expect(ids(configuration.getRedeliveryReasons)).toEqual([1, 3])
  })

  it.each([
    [{ enableConfigs: true, approvingWaitingTime: 5, enableReasonsToCancelAStop: true }, true, 300],
    [{ enableConfigs: false, approvingWaitingTime: 5, enableReasonsToCancelAStop: true }, false, 0],
  ] satisfies [ApprovalRequestConfiguration, boolean, number][])(
    'asks a manager only where that is switched on: %j',
    (approval, mustAsk, seconds) => {
      const state = answered([actions.FETCH_APPROVAL_REQUEST_CONFIGURATION, approval])
      expect(configuration.getEnableReasonsToCancelAStop(state)).toBe(mustAsk)
      expect(configuration.getApprovingWaitingTime(state)).toBe(seconds)
    },
  )

  const day = { id: 1 }
  const night = { id: 2 }
  it.each([
    ['the only rules', { 1: day }, {}, 1, { isMissing: false, mustChoose: false }],
    ['none of several', { 1: day, 2: night }, {}, undefined, { isMissing: false, mustChoose: true }],
    ['none at all', {}, {}, undefined, { isMissing: true, mustChoose: false }],
    [
      "the organisation's, when duty begins with the route",
      { 1: day, 2: night },
      { startHosOnStartRoute: true, defaultHoursOfServiceType: night },
      2,
      { isMissing: false, mustChoose: false },
    ],
  ])('for the working hours takes %s', (_, types, user, id, { isMissing, mustChoose }) => {
    const state = answered(
      [actions.FETCH_HOS_SERVICE_TYPE_LIST, types],
      [actions.FETCH_USER_CONFIGURATION, user],
    )
    expect(configuration.getActiveHosTypeId(state)).toBe(id)
    expect(configuration.shouldNotifyNoHosTypeError(state)).toBe(isMissing)
    expect(configuration.shouldGoToHosTypeSelectionPage(state)).toBe(mustChoose)
  })
})
