import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { FETCH_ROUTE_VIEWS } from '../../routeView/actions'
import { LOGIN } from '../../session/security/actions'
import { createReducer, on, replaceOn } from '../../store/reducer'
import { PUSHED_NAVIGATION, RESET_NAVIGATION } from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { isRecord } from '../../util/record'
import type { QRCodeData } from './actions'
import { CLEAR_FIELD_QR_CODE_DATA, DISABLE_AUTO_SUBMIT, READ_FIELD_QR_CODE } from './actions'

const isText = (value: unknown): value is string | number => ['string', 'number'].includes(typeof value)

/** A code holds a set-up as JSON, or the one value that the driver scanned it for. */
function readCode(data: unknown, field: keyof QRCodeData): QRCodeData {
  const fields = isRecord(data) ? data : isText(data) ? { [field]: data } : {}
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, typeof value === 'number' ? String(value) : value]),
  )
}

const stopSubmitting = (code: QRCodeData): QRCodeData => (code.auto ? { ...code, auto: false } : code)

/** Their forms are still to be filled, or the way leads on by itself. */
const continuesOn = (page?: PageName) =>
  page === 'LoginPage' || page === 'RouteLoadPage' || page === 'HosTypeSelectionPage'

const foundNothing = (data: object = {}) => Object.keys(data).length === 0

export const reducer = createReducer<QRCodeData>(
  {},
  replaceOn(READ_FIELD_QR_CODE.SUCCEEDED, (code, { args, data }) => ({
    ...code,
    ...readCode(data, args.field),
  })),
  on(CLEAR_FIELD_QR_CODE_DATA, (code, fields) => {
    for (const field of fields) delete code[field]
  }),
  // It must not be in the form when the next driver logs in.
  on(LOGIN.SUCCEEDED, code => {
    delete code.password
  }),

  replaceOn(
    [DISABLE_AUTO_SUBMIT, LOGIN.FAILED, FETCH_ROUTE_VIEWS.FAILED, FETCH_EQUIPMENT.FAILED],
    stopSubmitting,
  ),
  replaceOn([FETCH_ROUTE_VIEWS.SUCCEEDED, FETCH_EQUIPMENT.SUCCEEDED], (code, { data }) =>
    foundNothing(data) ? stopSubmitting(code) : code,
  ),
  replaceOn(PUSHED_NAVIGATION, (code, page) => (continuesOn(page) ? code : stopSubmitting(code))),
  replaceOn(RESET_NAVIGATION, (code, pages) => (continuesOn(pages.at(-1)) ? code : stopSubmitting(code))),
)

export const toStored = ({ password: _, ...code }: QRCodeData): unknown => code

declare module '../../store/state' {
  interface RootState {
    readonly qrcode: ReturnType<typeof reducer>
  }
}
