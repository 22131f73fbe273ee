import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { getSelectedStop } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { Visits } from '../Visits'

/** Other drivers who call at the same customer today. */
export const EtaCard = bind({ stop: getSelectedStop })(({ stop: { stopEtaListeners = [] } }) => {
  const { formatMessage } = useIntl()
  if (stopEtaListeners.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.eta' })} isFlush>
      <Visits visits={stopEtaListeners} />
    </Card>
  )
})
