import { useIntl } from 'react-intl'
import { Card } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import { SizeView } from '../../../kit/SizeView'
import { mapSizes } from '../../../route/rules/sizes'
import { getSelectedStop, isDetails, isSelectedStopDone } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { getShownSizes } from '../items/shownSizes'

const NO_DELIVERY = mapSizes(['plannedSize', 'actualSize'], () => 0)
const NO_PICKUP = mapSizes(['plannedPickupSize', 'actualPickupSize'], () => 0)

/** What is delivered and picked up in all. */
export const SizesCard = bind({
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
