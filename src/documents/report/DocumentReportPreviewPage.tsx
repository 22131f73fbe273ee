import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useMemo } from 'react'
import { useIntl } from 'react-intl'
import { ActionButton } from '../../frame/ActionButton'
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { Cards } from '../../kit/Card'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'
import { DocumentView } from '../DocumentView'
import { launchPrinter } from '../printing/launchPrinter'
import { PRINT_TYPE_REPORT } from '../templates'
import { generateDocumentReportSelector } from './documentReport'

/** What the template's calculations see wherever they stand. */
const SHARED_FIELDS = ['allPayments']

type Report = ReturnType<ReturnType<typeof generateDocumentReportSelector>>

const Report = bind(
  {
    report: (state: RootState, { getReport, intl }: ReportProps) => getReport(state, { intl }),
  },
  { print: (data: Report['data']) => launchPrinter(PRINT_TYPE_REPORT, data) },
)<ReportProps>(({ report: { template, data }, print }) => {
  const { formatMessage } = useIntl()
  const title = formatMessage({ id: 'report.document.header' })
  return (
    <PageWithToolbars
      title={title}
      bottomBarItemsRight={
        <ActionButton
          id="print"
          label={formatMessage({ id: 'document.print' })}
          icon={<IconPrinter />}
          action={() => print(data)}
        />
      }
    >
      <Cards>
        <DocumentView title={title} template={template} data={data} sharedFields={SHARED_FIELDS} />
      </Cards>
    </PageWithToolbars>
  )
})
interface ReportProps {
  readonly getReport: ReturnType<typeof generateDocumentReportSelector>
  readonly intl: ReturnType<typeof useIntl>
}

/** All documents and payments of the day, before the driver goes home. */
export function DocumentReportPreviewPage() {
  const intl = useIntl()
  const getReport = useMemo(generateDocumentReportSelector, [])
  return <Report getReport={getReport} intl={intl} />
}
