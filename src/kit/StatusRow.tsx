import IconCircleCheckFilled from '@tabler/icons-react/icons/IconCircleCheckFilled'
import IconCircleXFilled from '@tabler/icons-react/icons/IconCircleXFilled'
import { DataRow } from './DataRow'

interface StatusRowProps {
  readonly label: string
  readonly status: 'ok' | 'not_ok'
}

export const StatusRow = ({ label, status }: StatusRowProps) =>
  status === 'ok' ? (
    <DataRow label={label} tone="positive" value={<IconCircleCheckFilled aria-label="✓" role="img" />} />
  ) : (
    <DataRow label={label} tone="error" value={<IconCircleXFilled aria-label="✗" role="img" />} />
  )
