import { useIntl } from 'react-intl'
import { Card, Cards } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import { SizeView } from '../../../kit/SizeView'
import { mapSizes } from '../../../route/rules/sizes'
import {
  getSelectedStop,
  getSelectedStopTimeWindows,
  isDetails,
  isSelectedStopDone,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { Lines } from '../items/Lines'
import { getShownSizes } from '../items/shownSizes'
import { Visits } from '../Visits'
import { OrderSummaryCard } from './OrderSummaryCard'
import { PendingActionsCard } from './PendingActionsCard'
import { StopTimesCard } from './StopTimesCard'

const InstructionsCard = bind({ stop: getSelectedStop })(({ stop }) => {
  const { formatMessage } = useIntl()
  const instructions = [stop.instructions, stop.location?.deliveryInstructions].filter(Boolean)
  if (instructions.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'stop.deliveryInstructions' })}>
      {instructions.map(text => (
        <p key={text}>{text}</p>
      ))}
    </Card>
  )
})

/** When the customer is open today. */
const TimeWindowsCard = bind({ windows: getSelectedStopTimeWindows })(({ windows }) => {
  const { formatMessage } = useIntl()
  const openings = windows.flatMap(({ timeWindowData }) => Object.values(timeWindowData))
  if (openings.length === 0) return null
  return (
    <Card
      title={formatMessage({ id: 'EventNotification.timeWindows' })}
      aside={
        <Lines
          text={openings.map(({ start, finish }) => `${start.slice(0, 5)}–${finish.slice(0, 5)}`).join('\n')}
        />
      }
    />
  )
})

const NO_DELIVERY = mapSizes(['plannedSize', 'actualSize'], () => 0)
const NO_PICKUP = mapSizes(['plannedPickupSize', 'actualPickupSize'], () => 0)

const SizesCard = bind({
  stop: getSelectedStop,
  isPlan: (state: RootState) => isDetails(state) && !isSelectedStopDone(state),
})(({ stop, isPlan }) => {
  const intl = useIntl()
  const kinds = [
    { label: 'stop.section.plannedSizes', sizes: getShownSizes(intl, { ...stop, ...NO_PICKUP }, isPlan) },
    { label: 'order.pickup', sizes: getShownSizes(intl, { ...stop, ...NO_DELIVERY }, isPlan) },
  ] as const
  const used = kinds.filter(({ sizes }) => sizes.length > 0)
  if (used.length === 0) return null
  return (
    <Card title={intl.formatMessage({ id: 'equipmentType.size' })}>
      {used.map(({ label, sizes }) => (
        <DataRow key={label} label={intl.formatMessage({ id: label })} value={<SizeView sizes={sizes} />} />
      ))}
    </Card>
  )
})

/** Other drivers who call at the same customer today. */
const EtaCard = bind({ stop: getSelectedStop })(({ stop: { stopEtaListeners = [] } }) => {
  const { formatMessage } = useIntl()
  if (stopEtaListeners.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.eta' })} isFlush>
      <Visits visits={stopEtaListeners} />
    </Card>
  )
})

export const StopArrivalDetailsMainView = () => (
  <Cards>
    <PendingActionsCard />
    <InstructionsCard />
    <StopTimesCard />
    <TimeWindowsCard />
    <SizesCard />
    <EtaCard />
    <OrderSummaryCard />
  </Cards>
)
