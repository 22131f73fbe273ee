import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { getSelectedStop } from '../../../route/selectors'
import { bind } from '../../../store/bind'

/** What the office says about the visit, then what always holds for the customer. */
export const InstructionsCard = bind({ stop: getSelectedStop })(({ stop }) => {
  const { formatMessage } = useIntl()
  const instructions = new Set([stop.instructions, stop.location?.deliveryInstructions].filter(Boolean))
  if (instructions.size === 0) return null
  return (
    <Card title={formatMessage({ id: 'stop.deliveryInstructions' })}>
      {Array.from(instructions, text => (
        <p key={text}>{text}</p>
      ))}
    </Card>
  )
})
