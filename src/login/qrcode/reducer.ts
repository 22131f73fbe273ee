import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { FETCH_ROUTE_VIEWS } from '../../routeView/actions'
import { LOGIN } from '../../session/security/actions'
import { createReducer, on, replaceOn } from '../../store/reducer'
import { PUSHED_NAVIGATION, RESET_NAVIGATION } from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { isRecord } from '../../util/record'
import { toText } from '../../util/text'
import type { QRCodeData } from './actions'
import { CLEAR_FIELD_QR_CODE_DATA, DISABLE_AUTO_SUBMIT, READ_FIELD_QR_CODE } from './actions'

const toFlag = (value: unknown) => (typeof value === 'boolean' ? value : undefined)

/** Any code can be scanned, another system's too: only what a set-up code may hold gets in. */
const FIELDS: { readonly [Field in keyof Required<QRCodeData>]: (value: unknown) => QRCodeData[Field] } = {
  server: toText,
  locale: toText,
  login: toText,
  password: toText,
  equipment: toText,
  auto: toFlag,
}

const readFields = (data: Readonly<Record<string, unknown>>): QRCodeData =>
  Object.fromEntries(
    Object.entries(FIELDS)
      .map(([field, read]) => [field, read(data[field])])
      .filter(([, value]) => value !== undefined),
  )

/** A code holds a set-up as JSON, or the one value that the driver scanned it for. */
const readCode = (data: unknown, field: keyof QRCodeData) =>
  readFields(isRecord(data) ? data : { [field]: data })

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

/** Older apps stored whatever was scanned. */
export const restore = (_: QRCodeData, stored: unknown): QRCodeData =>
  isRecord(stored) ? readFields(stored) : {}

declare module '../../store/state' {
  interface RootState {
    readonly qrcode: ReturnType<typeof reducer>
  }
}
