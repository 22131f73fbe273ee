import { requestPluginCall, SEND_DIAGNOSTIC_TO_EMAIL } from '../../calls/phone/actions'
import { now, services } from '../../calls/services'
import { getId } from '../../driver/selectors'
import { getActiveEquipmentId } from '../../equipment/selectors'
import { getActiveRouteId } from '../../route/selectors'
import { getServer } from '../../session/settings/selectors'
import { next, read, send } from '../../store/effects'
import { closeSideMenu, SEND_DIAGNOSTIC } from '../../ui/actions'
import { NOTIFICATION_TYPE_POSITIVE, notice } from '../../ui/notification/actions'
import { generateDumpName } from '../reports/dump'

/** Taps on the side menu's logo that send a diagnostic. */
const DIAGNOSTIC_CLICK_COUNT = 5

/** Sends what the app holds and did last to its makers, once the driver has tapped the logo often enough. */
export function* countDiagnosticTaps() {
  while (true) {
    for (let taps = 0; taps < DIAGNOSTIC_CLICK_COUNT; taps++) yield* next(SEND_DIAGNOSTIC)
    yield* sendDiagnostic()
  }
}

function* sendDiagnostic() {
  const { build, reports } = yield* services()
  const server = yield* read(getServer)
  const routeId = yield* read(getActiveRouteId)
  const driverId = yield* read(getId)
  const serverName = server.replace(/^https?:\/\//, '').replace(`.${build.makerDomain}`, '')

  const facts = Object.entries({
    Version: build.version,
    URL: server,
    RouteId: routeId,
    DriverId: driverId,
    EquipmentId: yield* read(getActiveEquipmentId),
  })
  const head = facts.flatMap(([name, value]) => (value ? `${name}: ${value}\n` : []))
  const text = `${head.join('')}\n\n ------ Actions and State -------- \n${reports.getReadableExtraInfo()}`

  reports.uploadDump(
    generateDumpName('UserRequestedDump', yield* now(), { server: serverName, routeId, driverId }),
    text,
  )
  yield* send(
    notice('driver.logs.sent', NOTIFICATION_TYPE_POSITIVE),
    closeSideMenu(),
    requestPluginCall(
      'email',
      'open',
      {
        to: build.diagnosticRecipients,
        subject: `Tolvek database backup${serverName && ` using server: ${serverName}`}`,
        attachments: `base64:state.txt//${toBase64(text)}`,
      },
      SEND_DIAGNOSTIC_TO_EMAIL,
    ),
  )
}

const toBase64 = (text: string) =>
  btoa(Array.from(new TextEncoder().encode(text), byte => String.fromCharCode(byte)).join(''))
