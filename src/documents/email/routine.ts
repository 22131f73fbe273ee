import { pushItem } from '../../calls/queue/actions'
import { PREPARE_INVOICE_EMAIL_TO_SEND, SEND_INVOICE_EMAIL } from '../../route/actions'
import { getActualLocationEmailToSendDocument } from '../../route/selectors'
import type { Id } from '../../server/records'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import type { Sendable } from '../../store/sendable'
import { every, type Routine } from '../../store/watch'
import { createId } from '../../util/id'
import { getContent } from '../invoices/selectors'
import { getDocumentWithLocale } from '../languages'
import { ATTACHMENT_EMAIL_COMPONENT, BODY_EMAIL_COMPONENT, renderDocumentTemplate } from '../templates'
import { getEmailComponent, getSubjectComponent } from './emailComponents'

/** The server sends it. The document counts as sent from now on, also without a network. */
const queueInvoiceEmail: Sendable = ({ state }) => {
  const isByKey = orderWithKeyEnabled(state)
  const document: {
    readonly id?: Id
    readonly key?: string
    readonly billTotal?: string
    readonly locale: string
  } = getDocumentWithLocale(state)
  return pushItem(
    'sendInvoiceEmail',
    {
      orderId: isByKey && document.key ? undefined : document.id,
      orderKey: document.key,
      orderWithKeyEnabled: isByKey,
      content: getContent(document),
      to: [getActualLocationEmailToSendDocument(state).trim()],
      subject: getSubjectComponent(state),
      invoiceKey: createId().slice(0, 10),
      body: getEmailComponent(BODY_EMAIL_COMPONENT)(state)?.value ?? '',
      attachment: renderDocumentTemplate(getEmailComponent(ATTACHMENT_EMAIL_COMPONENT)(state)?.value ?? '', {
        ...document,
      }),
    },
    SEND_INVOICE_EMAIL,
  )
}

export const emailRoutine = [every(PREPARE_INVOICE_EMAIL_TO_SEND, () => queueInvoiceEmail)] satisfies Routine
