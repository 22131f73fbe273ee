import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import IconNavigation from '@tabler/icons-react/icons/IconNavigation'
import { useMemo } from 'react'
import { useIntl } from 'react-intl'
import { getMapConfiguration } from '../../../configuration/selectors'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import { SizeView } from '../../../kit/SizeView'
import { StopCard } from '../../../kit/StopCard'
import { getSelectedStop, getStopAddress, getStopTitle } from '../../../route/selectors'
import { getShownNumber } from '../../../route/selectors/places/markers'
import { navigateToSelectedStop } from '../../../stopService/arrival/directions'
import { getShownSizes } from '../../../stopService/pages/items/shownSizes'
import { getStopMark } from '../../../stopService/pages/stopMarks'
import { bind } from '../../../store/bind'
import { LazyMap } from './LazyMap'

// Where the map shows a stop whose location has no coordinates.
const PLACEHOLDER_LAT = 19.4326
const PLACEHOLDER_LONG = -99.1332

/** Where the stop is. The way there is the business of the phone's navigation app. */
export const StopDirectionsPage = bind(
  { stop: getSelectedStop, mapConfiguration: getMapConfiguration },
  { navigate: () => navigateToSelectedStop },
)(({ stop, mapConfiguration, navigate }) => {
  const intl = useIntl()
  const { id, key, location, plannedArrival, actualDeparture } = stop
  const number = getShownNumber(stop)
  const { latitude = PLACEHOLDER_LAT, longitude = PLACEHOLDER_LONG } = location ?? {}
  const place = useMemo(() => {
    const position = [latitude, longitude] as const
    const className = `stop-marker ${actualDeparture ? 'done' : 'disabled'}`
    return {
      center: position,
      markers: [{ key: key ?? '', position, className, sequenceNumber: `${number ?? ''}` }],
    }
  }, [key, latitude, longitude, actualDeparture, number])
  return (
    <PageWithToolbars
      title={intl.formatMessage({ id: 'stopList.tabs.directions' })}
      bottomBarItemsRight={
        <ActionButton
          id="navigation"
          label={intl.formatMessage({ id: 'menu.stop.navigation' })}
          icon={<IconNavigation />}
          action={navigate}
        />
      }
    >
      <LazyMap mapConfiguration={mapConfiguration} zoom={16} {...place} />
      {id !== undefined && (
        <StopCard
          mark={getStopMark(stop) ?? <IconMapPin />}
          time={plannedArrival && intl.formatTime(plannedArrival, TIME_HOUR_AN_MINUTE_CONFIG)}
          name={getStopTitle(stop)}
          address={getStopAddress(stop)}
          sizes={<SizeView sizes={getShownSizes(intl, stop, !stop.actualArrival)} />}
        />
      )}
    </PageWithToolbars>
  )
})
