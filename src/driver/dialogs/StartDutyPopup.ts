import { createTextDialog } from '../../app/frame/TextDialog'
import { closeStartDutyPopup } from '../../app/ui/actions'
import { isOnPage } from '../../app/ui/selectors'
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
