import IconCopy from '@tabler/icons-react/icons/IconCopy'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconPencilOff from '@tabler/icons-react/icons/IconPencilOff'
import { useIntl } from 'react-intl'
import { signatureReasonsActions } from '../../../configuration/actions'
import { isAllowedToNotSign } from '../../../configuration/selectors'
import { Button } from '../../../kit/Button'
import { Card } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { getConsigneeLabel } from '../../../route/rules/consignee'
import {
  getSelectedStopConsigneeById,
  getSelectedStopSignatureById,
  getSelectedStopSignatureHashCodeById,
  getSelectedStopSignatureReasonCode,
  getSelectedStopSignatureReasonCodeId,
  shouldHideFeedbackView,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { copyTextClipboard, pushNavigation } from '../../../ui/actions'
import { canBeSigned } from './canBeSigned'
import styles from './SignatureCard.module.css'

/** Who signed for the delivery and how, or why nobody did. */
export const SignatureCard = bind(
  {
    isHidden: shouldHideFeedbackView,
    consignee: getSelectedStopConsigneeById,
    picture: getSelectedStopSignatureById,
    hashCode: getSelectedStopSignatureHashCodeById,
    reasonId: getSelectedStopSignatureReasonCodeId,
    reason: getSelectedStopSignatureReasonCode,
    canBeSigned,
    isAllowedToNotSign,
  },
  {
    copyTextClipboard,
    sign: () => pushNavigation('FeedbackPage'),
    // The driver may have gone back last time without an answer.
    refuse: () => [
      signatureReasonsActions.resetReducerState(),
      pushNavigation('SignatureReasonsSelectionPage'),
    ],
  },
)(
  ({
    isHidden,
    consignee,
    picture,
    hashCode,
    reasonId,
    reason,
    canBeSigned,
    isAllowedToNotSign,
    ...send
  }) => {
    const { formatMessage } = useIntl()
    if (isHidden) return null
    return (
      <Card title={formatMessage({ id: 'stop.signature' })} isFlush>
        {reasonId === undefined ? (
          <ListRow
            title={getConsigneeLabel(consignee).trim()}
            subtitle={formatMessage({ id: 'consignee.consigneeName' })}
          />
        ) : (
          <ListRow
            icon={<IconPencilOff />}
            title={formatMessage({ id: 'stop.notSigned' })}
            subtitle={`${formatMessage({ id: 'reason' })}: ${reason?.description ?? ''}`}
          />
        )}
        {picture && (
          <>
            <img className={styles.picture} src={picture} alt={formatMessage({ id: 'stop.signature' })} />
            <ListRow
              title={formatMessage({ id: 'stop.signtaure.integrityverificationcode' })}
              subtitle={hashCode.replaceAll(/.{8}/g, '$& ')}
              right={<IconCopy />}
              onTap={() => send.copyTextClipboard(hashCode)}
            />
          </>
        )}
        {canBeSigned && (
          <div className={styles.buttons}>
            <Button
              isBlock
              icon={<IconPencil />}
              label={formatMessage({ id: 'driver.click.to.sign' })}
              onTap={send.sign}
            />
            {isAllowedToNotSign && (
              <Button isBlock label={formatMessage({ id: 'stop.doNotSign' })} onTap={send.refuse} />
            )}
          </div>
        )}
      </Card>
    )
  },
)
