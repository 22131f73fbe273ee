import { type ReactNode, useMemo } from 'react'
import { ActionBar } from '../kit/ActionBar'
import type { ActionItem } from '../kit/ActionItem'
import { Card } from '../kit/Card'
import { DocumentFrame } from '../kit/DocumentFrame'
import type { PlainRecord } from '../util/record'
import { renderDocumentTemplate } from './templates'

interface DocumentViewProps {
  readonly title: string
  /** The office's, in Mustache. */
  readonly template: string
  readonly data: PlainRecord
  /** What the template's calculations see wherever they stand, if not the usual. */
  readonly sharedFields?: readonly string[]
  /** Above the document: badges that say what became of it. */
  readonly marks?: ReactNode
  readonly actions?: readonly ActionItem[]
}

/** A document as its customer gets it, and what can be done with it. */
export function DocumentView({
  title,
  template,
  data,
  sharedFields,
  marks,
  actions = [],
}: DocumentViewProps) {
  const html = useMemo(
    () => renderDocumentTemplate(template, data, sharedFields),
    [template, data, sharedFields],
  )
  return (
    <Card title={title}>
      {marks}
      {actions.length > 0 && <ActionBar actions={actions} />}
      <DocumentFrame title={title} html={html} />
    </Card>
  )
}
