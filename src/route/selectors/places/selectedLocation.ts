import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { getToday } from '../../../ui/today'
import { pickByIds } from '../../../util/collections'
import { getWeekday, type Weekday } from '../../../util/dates'
import type { Id, RecordOf } from '../../records'
import { getConsigneeLabel } from '../../rules/consignee'
import { getMobileDocumentTemplatesForStop } from '../../rules/documentsForStop'
import { getSelectedStop, getSelectedStopConsigneeById } from '../stops/selectedStop'
import { getActualLocationEmail, getMobileDocumentTemplates } from '../tables/documentFields'
import type { JoinedLocation } from '../tables/joined'
import {
  getAllConsignees,
  getLocationOverrideTimeWindows,
  getLocationTimeWindows,
  getRawAllowedLocationTypes,
} from '../tables/tables'

const NO_LOCATION: Partial<JoinedLocation> = {}
export const getSelectedStopLocation = (state: RootState): Partial<JoinedLocation> =>
  getSelectedStop(state).location ?? NO_LOCATION
export const getLocationIdBySelectedStop = (state: RootState): Id | undefined =>
  getSelectedStopLocation(state).id
const getSelectedStopLocationKey = (state: RootState) => getSelectedStopLocation(state).key
export const getSelectedLocationLegalName = (state: RootState) => getSelectedStopLocation(state).legalName
const getSelectedStopLocationEmail = (state: RootState): string => getSelectedStopLocation(state).email ?? ''
/** The address that the driver typed, or else the customer's. */
export const getActualLocationEmailToSendDocument = (state: RootState): string =>
  getActualLocationEmail(state) || getSelectedStopLocationEmail(state)

/** What may be sold at such a location. */
export const getAllowedLocationTypesForSelectedStopLocation = createSelector(
  [getRawAllowedLocationTypes, getSelectedStopLocation],
  (allowed, location) =>
    Object.values(allowed).filter(({ locationType }) => locationType?.id === location.locationType?.id),
)
export const getConsigneesFromSelectedStop = createSelector(
  [getAllConsignees, getSelectedStopLocation],
  (consignees, location) => pickByIds(consignees, location.consignees),
)
export const getStopMobileDocumentTemplates = createSelector(
  [getMobileDocumentTemplates, getSelectedStop],
  (mobileDocumentTemplates, stop) => getMobileDocumentTemplatesForStop({ mobileDocumentTemplates, stop }),
)

interface Opening {
  readonly start: string
  readonly finish: string
}
interface StopTimeWindow {
  readonly id: Id
  readonly timeWindowData: { readonly 1?: Opening; readonly 2?: Opening }
}

const toOpening = (start: string | undefined, finish: string | undefined): Opening | undefined =>
  start && finish ? { start, finish } : undefined

const toTimeWindow = ({
  id,
  tw1Open,
  tw1Close,
  tw2Open,
  tw2Close,
}: RecordOf<'timeWindows'>): StopTimeWindow => {
  const [first, second] = [toOpening(tw1Open, tw1Close), toOpening(tw2Open, tw2Close)]
  return { id, timeWindowData: { ...(first && { 1: first }), ...(second && { 2: second }) } }
}

const getTimeWindowsOn = createSelector(
  [
    getSelectedStopLocation,
    getLocationOverrideTimeWindows,
    getLocationTimeWindows,
    (_: RootState, weekday: Weekday) => weekday,
  ],
  ({ locationOverrideTimeWindows, timeWindowType }, overrides, windows, weekday): readonly StopTimeWindow[] =>
    [
      ...pickByIds(overrides, locationOverrideTimeWindows),
      ...(timeWindowType?.enabled === false ? [] : pickByIds(windows, timeWindowType?.timeWindowTypeDays)),
    ]
      .filter(window => window[weekday])
      .slice(0, 1)
      .map(toTimeWindow),
)
/** When the customer is open today: one at most. */
export const getSelectedStopTimeWindows = (state: RootState): readonly StopTimeWindow[] =>
  getTimeWindowsOn(state, getWeekday(getToday(state)))

/** For a signature that is sent now. */
export function getSignatureFilename(state: RootState, now: number): string {
  const consignee = getSelectedStopConsigneeById(state)
  const signer = consignee.name ? getConsigneeLabel(consignee).replaceAll(/\s/g, '').replace('-', '_') : ''
  return `${getSelectedStopLocationKey(state) ?? ''}_${signer}_${now % 1000}`
}
