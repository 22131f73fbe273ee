import IconBarcode from '@tabler/icons-react/icons/IconBarcode'
import { useIntl } from 'react-intl'
import { requestPluginCall } from '../../../calls/phone/actions'
import { Button } from '../../../kit/Button'
import { READ_ITEM_QR_CODE } from '../../../login/qrcode/actions'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../../../platform/phone/calls'
import { bind } from '../../../store/bind'

/** Checks what the scanned code names. */
export const ScanButton = bind(
  {},
  {
    scan: (prompt: string) => requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt }, READ_ITEM_QR_CODE),
  },
)(({ scan }) => {
  const label = useIntl().formatMessage({ id: 'loader.scan.items' })
  return <Button variant="flat" icon={<IconBarcode />} label={label} onTap={() => scan(label)} />
})
