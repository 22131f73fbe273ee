import { requestApiCall } from '../../calls/connectivity/actions'
import { createTextDialog } from '../../frame/TextDialog'
import { REOPEN_ROUTE } from '../../route/actions'
import { getRouteIdToReopen } from '../../route/selectors'
import { reopenRoutePopupActions } from '../../ui/actions'

/** The driver has completed the route too early. */
export const ReopenRoutePopup = createTextDialog({
  title: 'route.reopen',
  text: 'route.confirmReopenRoute',
  positive: {
    label: 'general.yes',
    send: [
      ({ state }) => requestApiCall('reopenRoute', { routeId: getRouteIdToReopen(state) }, REOPEN_ROUTE),
      reopenRoutePopupActions.closePopUp(),
    ],
  },
  negative: { label: 'general.no', send: reopenRoutePopupActions.closePopUp() },
})
