import { useIntl } from 'react-intl'
import { SizeView } from '../../../kit/SizeView'
import { StopCard } from '../../../kit/StopCard'
import { selectStop } from '../../../route/actions'
import { type GroupedStop, getStopAddress, getStopTitle } from '../../../route/selectors'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { getStopMark, getStopOutcome } from '../../../stopService/pages/stopMarks'
import { bind } from '../../../store/bind'
import { pushNavigation } from '../../../ui/actions'

/** A visit that is over; its details can still be looked at. */
export const DoneStopRow = bind(
  {},
  { open: (stop: GroupedStop) => [selectStop(stop), pushNavigation('StopArrivalDetailsPage')] },
)<{ stop: GroupedStop }>(({ stop, open }) => {
  const intl = useIntl()
  const { icon, tone, text } = getStopOutcome(stop)
  return (
    <StopCard
      mark={
        <>
          {icon}
          {getStopMark(stop)}
        </>
      }
      name={getStopTitle(stop)}
      address={getStopAddress(stop)}
      sizes={<SizeView sizes={getShownSizes(intl, stop)} />}
      status={{ tone, text: text && intl.formatMessage({ id: text }) }}
      onTap={() => open(stop)}
    />
  )
})
