import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useIntl } from 'react-intl'
import { isOnDuty } from '../../../driver/selectors'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Button } from '../../../kit/Button'
import { Card, Cards } from '../../../kit/Card'
import { SignaturePad } from '../../../kit/SignaturePad'
import type { SignatureLine } from '../../../kit/signatureLines'
import { bind } from '../../../store/bind'
import {
  consigneeStartedSigning,
  consigneeStoppedSigning,
  showSignatureComponent,
  startWithSignature,
} from '../../../ui/actions'
import { hint } from '../../../ui/notification/actions'
import { getConsigneeSignature, shouldShowSignatureComponent, startsWithRating } from '../../../ui/selectors'
import { always, createMainButton } from '../createMainButton'
import { ConsigneeField } from './ConsigneeField'
import { FeedbackForm } from './FeedbackForm'
import styles from './FeedbackPage.module.css'
import { confirmSignature } from './sign'

const NOTHING_DRAWN: readonly SignatureLine[] = []

const SignButton = createMainButton('sign', [
  {
    isOffered: always,
    isEnabled: state => isOnDuty(state) && Boolean(getConsigneeSignature(state)),
    label: 'driver.sign',
    icon: <IconPencil />,
    action: confirmSignature,
    explain: hint('driver.signature.placeholder'),
  },
])

/** The customer rates the delivery and signs for it. */
export const FeedbackPage = bind(
  { isPadShown: shouldShowSignatureComponent, startsWithRating },
  {
    startWithSignature,
    start: consigneeStartedSigning,
    finish: consigneeStoppedSigning,
    clear: () => [showSignatureComponent(), consigneeStoppedSigning()],
  },
)(({ isPadShown, startsWithRating, startWithSignature, start, finish, clear }) => {
  const { formatMessage } = useIntl()
  const [lines, setLines] = useState(NOTHING_DRAWN)
  // A drawing that nobody confirmed may be left from another customer: only what's seen here can be signed.
  const forgetOthers = useEffectEvent(() => {
    if (lines.length === 0) clear()
  })
  useEffect(() => forgetOthers(), [])

  const card = useRef<HTMLDivElement>(null)
  const showStart = useEffectEvent(() => {
    if (!startsWithRating) card.current?.scrollIntoView()
  })
  useEffect(() => {
    showStart()
    return () => startWithSignature()
  }, [startWithSignature])
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.StopDetail.Time.Arrival' })}
      bottomBarItemsCenter={
        <Button
          variant="flat"
          label={formatMessage({ id: 'options.button.clean' })}
          icon={<IconTrash />}
          onTap={() => {
            setLines(NOTHING_DRAWN)
            clear()
          }}
        />
      }
      bottomBarItemsRight={<SignButton />}
    >
      <Cards>
        <FeedbackForm />
        <div ref={card} className={styles.signature} data-hidden={!isPadShown || undefined}>
          <Card title={formatMessage({ id: 'stop.signature.title' })}>
            <div className={styles.fields}>
              <ConsigneeField />
              <SignaturePad
                label={formatMessage({ id: 'driver.signature.placeholder' })}
                value={lines}
                onStart={start}
                onChange={(drawn, picture) => {
                  setLines(drawn)
                  finish(picture)
                }}
              />
            </div>
          </Card>
        </div>
      </Cards>
    </PageWithToolbars>
  )
})
