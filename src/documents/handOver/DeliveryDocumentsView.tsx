import IconArrowBackUp from '@tabler/icons-react/icons/IconArrowBackUp'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconX from '@tabler/icons-react/icons/IconX'
import type { ReactNode } from 'react'
import { useIntl } from 'react-intl'
import type { TextKey } from '../../i18n/messages'
import { Card } from '../../kit/Card'
import { ListRow } from '../../kit/ListRow'
import { Placeholder } from '../../kit/Placeholder'
import { StatusMark } from '../../kit/StatusMark'
import { cancelDocumentDelivery, selectDocumentDelivery, selectDocumentUndelivery } from '../../route/actions'
import { getSelectedStopDocuments, isDetails } from '../../route/selectors'
import { bind } from '../../store/bind'

type HandedDocument = ReturnType<typeof getSelectedStopDocuments>[number]

const LOOKS = { OK: 'ok', REMOVED: 'removed' } as const

/** An invoice that the phone printed may have a number only. */
function getTexts(document: HandedDocument) {
  const number = document.kind === 'stopDocument' ? document.documentNumber : document.generatedFormId
  const { documentDescription: description } = document
  return description ? { title: description, subtitle: number } : { title: number }
}

/** Papers for the customer: the driver says which ones were handed over, and which ones weren't. */
export const DeliveryDocumentsView = bind(
  { documents: getSelectedStopDocuments, isDetails },
  {
    onDelivery: ({ kind, id }: HandedDocument) => selectDocumentDelivery(kind, id),
    onCancel: ({ kind, id }: HandedDocument) => cancelDocumentDelivery(kind, id),
    onUndelivery: ({ kind, id }: HandedDocument) => selectDocumentUndelivery(kind, id),
  },
)(({ documents, isDetails, onDelivery, onCancel, onUndelivery }) => {
  const { formatMessage } = useIntl()
  const toAction = (label: TextKey, icon: ReactNode, onTap: () => void) => ({
    key: label,
    icon,
    label: formatMessage({ id: label }),
    onTap,
  })
  return (
    <Card isFlush title={formatMessage({ id: 'driver.Stop.arrival.document.to.be.delivered' })}>
      {documents.length === 0 && <Placeholder text={formatMessage({ id: 'loader.nothing.found' })} />}
      {documents.map(document => {
        const { kind, id, status } = document
        const { title = '', subtitle } = getTexts(document)
        const actions = status
          ? [toAction('selfBilling.edit.reset', <IconArrowBackUp />, () => onUndelivery(document))]
          : [
              toAction('selfBilling.delivered', <IconCheck />, () => onDelivery(document)),
              toAction('driver.item.cancel', <IconX />, () => onCancel(document)),
            ]
        return (
          <ListRow
            key={`${kind}-${id}`}
            title={title}
            subtitle={subtitle}
            control={<StatusMark status={status ? LOOKS[status] : 'open'} label={title} />}
            actions={isDetails ? undefined : actions}
          />
        )
      })}
    </Card>
  )
})
