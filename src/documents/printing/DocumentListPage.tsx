import IconFileInvoice from '@tabler/icons-react/icons/IconFileInvoice'
import IconMail from '@tabler/icons-react/icons/IconMail'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useIntl } from 'react-intl'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import type { TextKey } from '../../i18n/messages'
import { Badge } from '../../kit/Badge'
import { Card, Cards } from '../../kit/Card'
import { DataRow } from '../../kit/DataRow'
import { setDocumentForPrinting } from '../../route/actions'
import type { Id } from '../../server/records'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { documentInvoicePopupActions, sendEmailPopupActions } from '../../ui/actions'
import type { PlainRecord } from '../../util/record'
import { DocumentView } from '../DocumentView'
import { isAllowedEmail } from '../email/emailComponents'
import { isDocumentPrinted, isDocumentSent } from '../invoices/selectors'
import styles from './DocumentListPage.module.css'

export interface ListedDocument {
  readonly template: string
  readonly data: PlainRecord & { readonly id?: Id; readonly key?: string; readonly documentName: string }
}
interface ListOptions {
  /** For papers that are no customer's. */
  readonly isPrintedOnly?: boolean
}
interface ListProps extends ListOptions {
  readonly documents: readonly ListedDocument[]
}

const Mark = ({ isDone, done, open }: { isDone: boolean; done: TextKey; open: TextKey }) => {
  const { formatMessage } = useIntl()
  return <Badge tone={isDone ? 'positive' : 'warning'}>{formatMessage({ id: isDone ? done : open })}</Badge>
}

/** One of the documents, and what can be done with it. */
const ListedDocumentView = bind(
  {
    isPrinted: (state: RootState, { data }: ListedDocument) => isDocumentPrinted(state, data),
    isSent: (state: RootState, { data }: ListedDocument) => isDocumentSent(state, data),
    isAllowedEmail: (state: RootState, { isPrintedOnly }: ListOptions) =>
      !isPrintedOnly && isAllowedEmail(state),
  },
  {
    print: (data: object) => [setDocumentForPrinting(data), documentInvoicePopupActions.showPopUp()],
    send: (data: object) => [setDocumentForPrinting(data), sendEmailPopupActions.showPopUp()],
  },
)<ListedDocument & ListOptions>(({ template, data, isPrinted, isSent, isAllowedEmail, print, send }) => {
  const { formatMessage } = useIntl()
  const mail = {
    key: 'mail',
    icon: <IconMail />,
    label: formatMessage({ id: 'document.send.email' }),
    onTap: () => send(data),
  }
  return (
    <DocumentView
      title={data.documentName}
      template={template}
      data={data}
      marks={
        <div className={styles.marks}>
          {isAllowedEmail && (
            <Mark isDone={isSent} done="document.email.sent" open="document.email.notSent" />
          )}
          <Mark
            isDone={isPrinted}
            done="driver.printerPreview.alreadyPrinted"
            open="driver.printerPreview.notPrintedYet"
          />
        </div>
      }
      actions={[
        ...(isAllowedEmail ? [mail] : []),
        {
          key: 'print',
          icon: <IconPrinter />,
          label: formatMessage({ id: 'document.print' }),
          onTap: () => print(data),
        },
      ]}
    />
  )
})

const getStateText = (printed: number, total: number): TextKey => {
  if (printed === 0) return 'driver.printerPreview.noDocumentsPrinted'
  return printed < total
    ? 'driver.printerPreview.documentsPartiallyPrinted'
    : 'driver.printerPreview.allDocumentsPrinted'
}

/** Documents with numbers of their own, to be printed or mailed one by one. */
export const DocumentListPage = bind({
  printed: (state: RootState, { documents }: ListProps) =>
    documents.filter(({ data }) => isDocumentPrinted(state, data)).length,
})<ListProps>(({ documents, isPrintedOnly, printed }) => {
  const { formatMessage } = useIntl()
  const total = documents.length
  return (
    <PageWithToolbars title={formatMessage({ id: 'selfBilling.document.header' })}>
      <Cards>
        <Card title={formatMessage({ id: 'driver.printerPreview.printingState' })}>
          <DataRow
            icon={<IconFileInvoice />}
            tone={total > 0 && printed === total ? 'positive' : 'warning'}
            label={formatMessage(
              { id: getStateText(printed, total) },
              { printedDocuments: printed, totalDocuments: total },
            )}
            value={total > 0 && `${printed}/${total}`}
          />
        </Card>
        {documents.map(({ template, data }) => (
          <ListedDocumentView
            key={data.id ?? data.key}
            template={template}
            data={data}
            isPrintedOnly={isPrintedOnly}
          />
        ))}
      </Cards>
    </PageWithToolbars>
  )
})
