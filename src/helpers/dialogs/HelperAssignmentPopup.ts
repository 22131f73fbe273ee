import { createTextDialog } from '../../frame/TextDialog'
import { getDriversDutyTime, startHelpersDuty } from '../assignment'

/** Since when a helper is on duty, or all of them. */
export const HelperAssignmentPopup = createTextDialog({
  title: 'helper.in.route',
  text: 'add.helper.dialog.hos.message',
  positive: { label: 'now', send: startHelpersDuty(({ now }) => now) },
  negative: { label: 'mobile.driver.login', send: startHelpersDuty(getDriversDutyTime) },
})
