import type { IntlShape } from 'react-intl'
import type { DocumentTemplate } from '../../../server/operations/documents'
import type { RootState } from '../../../store/state'

/** In the wanted language, or else the first. Older servers send one template only, which is the fallback. */
export const getTemplate = (
  templates: readonly DocumentTemplate[] | undefined,
  fallback: DocumentTemplate | undefined,
  language: string,
): DocumentTemplate | undefined =>
  templates?.find(({ locale }) => (locale?.language ?? '') === language) ?? templates?.[0] ?? fallback

type TextFormatter = Pick<IntlShape, 'formatMessage'>

/** Where nothing is drawn, a text is its key. */
const keysAsTexts = { formatMessage: ({ id }: { readonly id?: string }) => id ?? '' } as TextFormatter

/** So that a selector that writes texts works in routines as well. */
export const getIntlFromProps = (_: RootState, props?: { readonly intl: TextFormatter }): TextFormatter =>
  props?.intl ?? keysAsTexts
