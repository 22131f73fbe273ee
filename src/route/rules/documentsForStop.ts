import type { MobileDocument } from '../../server/operations/documents'
import { evaluate } from '../../util/expression'

/** A document without a filter, or with one that says nothing, is for every stop. */
export const getMobileDocumentTemplatesForStop = ({
  mobileDocumentTemplates,
  stop,
}: {
  readonly mobileDocumentTemplates: readonly MobileDocument[]
  readonly stop: object
}): readonly MobileDocument[] =>
  mobileDocumentTemplates.filter(({ filter = '' }) => {
    const result = evaluate(filter, { stop })
    return !result.ok || result.value === undefined || result.value === null || Boolean(result.value)
  })
