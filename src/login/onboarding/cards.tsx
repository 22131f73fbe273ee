import type { ComponentType, ReactNode } from 'react'
import { useIntl } from 'react-intl'
import { icons } from '../../frame/icons'
import type { TextKey } from '../../i18n/messages'
import { getBigDistanceUnit } from '../../i18n/selectors'
import { bind } from '../../store/bind'
import styles from './cards.module.css'
import {
  OverviewPicture,
  RoutePicture,
  ScreensPicture,
  ScrollPicture,
  StopsPicture,
  SwipePicture,
  TruckPicture,
} from './pictures'
import { Text } from './Text'

const useText = (id: TextKey) => useIntl().formatMessage({ id })

interface LabelledIcon {
  readonly icon: keyof typeof icons
  readonly label: TextKey
}

function Labelled({ icon, label }: LabelledIcon) {
  const Icon = icons[icon]
  return (
    <>
      <Icon aria-hidden />
      <span>{useText(label)}</span>
    </>
  )
}

const Sample = (sample: LabelledIcon) => (
  <span className={styles.sample}>
    <Labelled {...sample} />
  </span>
)

const Samples = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.samples}>{children}</div>
)

const Highlight = ({ id }: { readonly id: TextKey }) => <p className={styles.highlight}>{useText(id)}</p>

const Try = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.picture}>
    {children}
    <p className={styles.tryNow}>{useText('onboard.card.try.now')}</p>
  </div>
)

const MovingAround = () => (
  <div className={styles.content}>
    <Text id="onboard.card.1.text.1" />
    <Highlight id="onboard.card.1.subtitle" />
    <Text id="onboard.card.1.text.2" />
    <Try>
      <ScrollPicture />
    </Try>
    <p className={styles.done}>
      <Labelled icon="vl-circled-checkmark" label="onboard.card.1.text.circled.checkmark" />
    </p>
    <Text id="onboard.card.1.text.3" />
    <Samples>
      <Sample icon="vl-more" label="onboard.card.1.more" />
      <span className={styles.mainButton}>
        <Labelled icon="vl-arrive-box-enabled" label="onboard.card.1.arrive" />
      </span>
    </Samples>
    <Text id="onboard.card.1.text.4" />
    <Text id="onboard.card.1.text.5" />
    <p className={styles.dots}>●○○</p>
    <Text id="onboard.card.1.text.6" />
    <Try>
      <SwipePicture />
    </Try>
  </div>
)

const KnowYourDay = () => (
  <div className={styles.content}>
    <Text id="onboard.card.2.text.1" />
    <Highlight id="driver.routeAtGlance" />
    <Text id="onboard.card.2.text.2" />
    <Text id="onboard.card.2.text.3" />
    <div className={styles.picture}>
      <OverviewPicture />
    </div>
    <Text id="onboard.card.2.text.4" />
  </div>
)

const VisitYourStops = () => (
  <div className={styles.content}>
    <Text id="onboard.card.3.text.1" />
    <Highlight id="onboard.card.3.subtitle" />
    <Text id="onboard.card.3.text.2" />
    <Samples>
      <Sample icon="vl-path" label="stopList.tabs.directions" />
      <Sample icon="vl-arrive-box-enabled" label="details.label.arrival" />
    </Samples>
    <Text id="onboard.card.3.text.3" />
    <Samples>
      <Sample icon="vl-bulk-arrival" label="stop.bulkArrive" />
    </Samples>
  </div>
)

const ReadyToWork = () => (
  <div className={styles.content}>
    <div className={styles.picture}>
      <TruckPicture />
    </div>
    <Text id="onboard.card.4.text.1" />
    <Text id="onboard.card.4.text.2" />
    <Text id="onboard.card.4.text.3" />
  </div>
)

const Message = ({ text }: { readonly text: TextKey }) => (
  <p className={styles.message}>
    <Labelled icon="vl-circled-checkmark" label={text} />
  </p>
)

const ScreensBanner = () => (
  <div className={styles.banner}>
    <ScreensPicture />
  </div>
)

const RouteBanner = bind({ distanceUnit: getBigDistanceUnit })(({ distanceUnit }) => {
  const StopPin = icons['vl-stop-pin']
  const Road = icons['vl-road']
  return (
    <div className={styles.banner}>
      <RoutePicture />
      <div className={styles.bannerLine}>
        <Message text="onboard.card.2.message" />
        <span>
          <StopPin aria-hidden /> 12 {useText('mileageReport.stops')}
        </span>
        <span>
          <Road aria-hidden /> 123 {distanceUnit}
        </span>
      </div>
    </div>
  )
})

const StopsBanner = () => (
  <div className={styles.banner}>
    <StopsPicture />
    <div className={styles.bannerLine}>
      <Message text="onboard.card.3.message" />
    </div>
  </div>
)

interface TourCard {
  readonly title: TextKey
  readonly Banner?: ComponentType
  readonly Content: ComponentType
}

export const cards: readonly TourCard[] = [
  { title: 'onboard.card.1.title', Banner: ScreensBanner, Content: MovingAround },
  { title: 'onboard.card.2.title', Banner: RouteBanner, Content: KnowYourDay },
  { title: 'onboard.card.3.title', Banner: StopsBanner, Content: VisitYourStops },
  { title: 'onboard.card.4.title', Content: ReadyToWork },
]
