import { createTextDialog } from '../../frame/TextDialog'
import { closeStartDutyPopup } from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { startDuty } from '../hosEvents'

export const StartDutyPopup = createTextDialog({
  title: 'hos.workday.title',
  text: state =>
    isOnPage(state, 'RouteAtAGlancePage')
      ? 'hos.shouldStartDutyOnRouteAtGlance'
      : 'hos.shouldStartDutyAfterLogin',
  positive: { label: 'general.yes', send: startDuty },
  negative: { label: 'general.no', send: closeStartDutyPopup() },
})
