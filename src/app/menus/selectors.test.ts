import { expect, it } from 'vitest'
import { load } from '../../persistence/actions'
import type { StoredRecord } from '../../persistence/record'
import { resetNavigation } from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { createTestStore } from '../testStore'
import { getSideMenuItems } from './selectors'

const loggedIn = { security: { isLoggedIn: true } }
const withoutReports = { configuration: { userConfiguration: { displayTrackingInfo: false } } }

it.each<[string, PageName, StoredRecord, string]>([
  ['logged out', 'SettingsPage', {}, 'HOS_SUMMARY MILEAGE_REPORT LOGOUT'],
  ['logged out without reports', 'LoginPage', withoutReports, ''],
  ['logged in', 'SettingsPage', loggedIn, 'HOS_SUMMARY MILEAGE_REPORT CHANGE_PASSWORD LOGOUT'],
  [
    'logged in with positions that wait',
    'ChangePasswordPage',
    { ...loggedIn, ...withoutReports, queue: { coordinateQueueSize: 3 } },
    'CLEAR_DATA SETTINGS LOGOUT',
  ],
])('offers in the side menu what fits: %s on the %s', (_, page, stored, items) => {
  const { store } = createTestStore()
  store.dispatch(load(stored))
  store.dispatch(resetNavigation([page]))
  const offered = getSideMenuItems(store.getState())
  expect(offered.map(({ item }) => item.replace('_SIDE_MENU_ITEM', '')).join(' ')).toBe(items)
  expect(getSideMenuItems({ ...store.getState() })).toBe(offered)
})
