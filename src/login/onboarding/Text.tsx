import { useIntl } from 'react-intl'
import type { TextKey } from '../../i18n/messages'

/** A text with simple markup in it: words in bold or in a colour. Anything else is shown as plain text. */
export function Text({ id }: { readonly id: TextKey }) {
  const text = useIntl().formatMessage({ id }, undefined, { ignoreTag: true })
  const { childNodes } = new DOMParser().parseFromString(text, 'text/html').body
  return <p>{Array.from(childNodes, toElement)}</p>
}

const toElement = (node: ChildNode, place: number) =>
  node instanceof HTMLElement ? (
    <b key={place} style={{ color: node.style.color }}>
      {node.textContent}
    </b>
  ) : (
    node.textContent
  )
