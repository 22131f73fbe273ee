import type { FormHandle } from '../../kit/useFormHandle'
import { type ActionType, action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'

/** What a set-up code holds, as far as no form has taken it yet. */
export interface QRCodeData {
  readonly server?: string
  /** Code of a language, or its name. */
  readonly locale?: string
  readonly login?: string
  readonly password?: string
  /** Key of the equipment. */
  readonly equipment?: string
  /** Every form is submitted once it's filled. */
  readonly auto?: boolean
}

interface Scan {
  /** What the scanner shows. */
  readonly prompt: string
}

/** A scan for a field of a form. A set-up code fills more than that. */
export const READ_FIELD_QR_CODE = createRequestActionSet<
  Scan & { readonly field: keyof QRCodeData; readonly form: FormHandle },
  unknown
>('qrcode', 'READ_FIELD_QR_CODE')
export const READ_ITEM_QR_CODE = createRequestActionSet<Scan, unknown>('qrcode', 'READ_ITEM_QR_CODE')
export const READ_HELPER_QR_CODE = createRequestActionSet<Scan, unknown>('qrcode', 'READ_HELPER_QR_CODE')

export const CLEAR_FIELD_QR_CODE_DATA = 'qrcode/CLEAR_FIELD_QR_CODE_DATA' as ActionType<
  readonly (keyof QRCodeData)[]
>
export const clearFieldQRCodeData = action(
  CLEAR_FIELD_QR_CODE_DATA,
  (...fields: (keyof QRCodeData)[]) => fields,
)

export const DISABLE_AUTO_SUBMIT = 'qrcode/DISABLE_AUTO_SUBMIT' as ActionType
export const disableAutoSubmit = action(DISABLE_AUTO_SUBMIT)

/** A page that has opened hands its form over, for what a set-up code still holds. */
export const TRY_TO_CONTINUE_LOADING = 'qrcode/TRY_TO_CONTINUE_LOADING' as ActionType<FormHandle>
export const tryToContinueLoading = action(TRY_TO_CONTINUE_LOADING)
