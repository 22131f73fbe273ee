import { useIntl } from 'react-intl'
import { isIOS } from '../../../calls/phone/selectors'
import { getCustomersCanRateDelivery } from '../../../configuration/selectors'
import { Card } from '../../../kit/Card'
import { StarRating } from '../../../kit/StarRating'
import { TextArea } from '../../../kit/TextArea'
import { changeFeedbackCommentById, rateDriver } from '../../../route/actions'
import {
  getSelectedStopFeedbackCommentById,
  getSelectedStopId,
  getSelectedStopRateStarIndexById,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { hideSignatureComponent, showSignatureComponent } from '../../../ui/actions'
import { HIGHEST_RATING } from './highestRating'

const LONGEST_COMMENT = 4000

/** What the customer thinks of the delivery. */
export const FeedbackForm = bind(
  {
    stopId: getSelectedStopId,
    rating: getSelectedStopRateStarIndexById,
    comment: getSelectedStopFeedbackCommentById,
    isIOS,
    canRate: getCustomersCanRateDelivery,
  },
  { rateDriver, changeFeedbackCommentById, hideSignatureComponent, showSignatureComponent },
)(({ stopId, rating, comment, isIOS, canRate, ...send }) => {
  const { formatMessage } = useIntl()
  return (
    <Card title={formatMessage({ id: 'driver.customer.feedback' })}>
      {canRate && (
        <StarRating
          label={formatMessage({ id: 'driver.how.did.we.do' })}
          count={HIGHEST_RATING}
          rating={rating}
          onRate={stars => send.rateDriver(stars, stopId)}
        />
      )}
      <TextArea
        label={formatMessage({ id: 'driver.customer.comment' })}
        rows={2}
        maxLength={LONGEST_COMMENT}
        value={comment}
        onChange={text => send.changeFeedbackCommentById(text, stopId)}
        onFocus={isIOS ? send.hideSignatureComponent : undefined}
        onBlur={isIOS ? send.showSignatureComponent : undefined}
      />
    </Card>
  )
})
