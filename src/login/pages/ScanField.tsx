import IconQrcode from '@tabler/icons-react/icons/IconQrcode'
import { useIntl } from 'react-intl'
import { requestPluginCall } from '../../calls/phone/actions'
import { TextField, type TextFieldProps } from '../../kit/TextField'
import type { FormHandle } from '../../kit/useFormHandle'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../../platform/phone/calls'
import { bind } from '../../store/bind'
import { READ_FIELD_QR_CODE } from '../qrcode/actions'

interface ScanFieldProps extends Omit<TextFieldProps, 'form' | 'action'> {
  readonly form: FormHandle
  /** What a code stands for that holds nothing but a text. */
  readonly scannedAs: 'server' | 'login' | 'equipment'
}

/** Can also be filled with the camera, as a set-up code fills the whole form. */
export const ScanField = bind(
  {},
  {
    scan: (field: ScanFieldProps['scannedAs'], form: FormHandle, prompt: string) =>
      requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { field, form, prompt }, READ_FIELD_QR_CODE),
  },
)<ScanFieldProps>(({ form, scannedAs, scan, ...field }) => {
  const { formatMessage } = useIntl()
  const label = formatMessage({ id: 'loader.scan.items' })
  return (
    <TextField
      autoComplete="off"
      autoCorrect="off"
      spellCheck={false}
      {...field}
      action={{
        icon: <IconQrcode />,
        label,
        isDisabled: field.readOnly,
        onTap: () => scan(scannedAs, form, label),
      }}
    />
  )
})
