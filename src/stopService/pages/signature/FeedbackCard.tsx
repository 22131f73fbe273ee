import { useIntl } from 'react-intl'
import { getCustomersCanRateDelivery } from '../../../configuration/selectors'
import { Card } from '../../../kit/Card'
import { StarRating } from '../../../kit/StarRating'
import { rateDriver } from '../../../route/actions'
import {
  getSelectedStopId,
  getSelectedStopRateStarIndexById,
  getSelectedStopSignatureById,
  getSelectedStopSignatureReasonCodeId,
  shouldHideFeedbackView,
  UNRATED_FEEDBACK,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation, startWithRating } from '../../../ui/actions'
import { canBeSigned, isServing } from './canBeSigned'
import { HIGHEST_RATING } from './highestRating'

const isAsked = (state: RootState) =>
  getCustomersCanRateDelivery(state) &&
  !shouldHideFeedbackView(state) &&
  getSelectedStopRateStarIndexById(state) === UNRATED_FEEDBACK &&
  !getSelectedStopSignatureById(state)

/** Asks the customer for a rating, until there is one. */
export const FeedbackCard = bind(
  {
    stopId: getSelectedStopId,
    isAsked,
    isServing,
    canBeSigned,
    isRefused: (state: RootState) => getSelectedStopSignatureReasonCodeId(state) !== undefined,
  },
  { rateDriver, open: () => [startWithRating(), pushNavigation('FeedbackPage')] },
)(({ stopId, isAsked, isServing, canBeSigned, isRefused, rateDriver, open }) => {
  const { formatMessage } = useIntl()
  if (!isAsked) return null
  return (
    <Card
      title={formatMessage({ id: 'driver.customer.feedback' })}
      isDimmed={isRefused}
      onTap={canBeSigned ? open : undefined}
    >
      <StarRating
        label={formatMessage({ id: 'driver.how.did.we.do' })}
        count={HIGHEST_RATING}
        rating={UNRATED_FEEDBACK}
        onRate={isServing && !isRefused ? stars => rateDriver(stars, stopId) : undefined}
      />
    </Card>
  )
})
