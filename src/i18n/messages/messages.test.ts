import { createIntl } from 'react-intl'
import { expect, test } from 'vitest'
import type { Messages } from '../base'
import type { TextKey } from '../messages'
import english from './en.json'

const languages = import.meta.glob<Messages>('./*.json', { eager: true, import: 'default' })

const PLACEHOLDERS = /\{(\w+)\}/g
/** What a translation must keep: placeholders, tags with their styles, and a blank at the end. */
const fixedParts = (text: string) => text.match(/\{\w+\}|<[^>]*>| $/g)?.toSorted() ?? []

const mapTexts = <T>(messages: Messages, change: (text: string, key: TextKey) => T) =>
  Object.fromEntries(Object.entries(messages).map(([key, text]) => [key, change(text, key as TextKey)]))

test.each(Object.entries(languages))('%s says all that English says', (file, messages) => {
  expect(mapTexts(messages, fixedParts)).toEqual(mapTexts(english, fixedParts))
  expect(Object.entries(messages).filter(([, text]) => !text.trim())).toEqual([])

  // An apostrophe before a brace or a tag would switch it off.
  const onError = (fault: Error) => {
    throw fault
  }
  const { formatMessage } = createIntl({ locale: file.slice(2, -5), messages, onError })
  const shown = mapTexts(messages, (text, id) => {
    const values = Object.fromEntries(
      Array.from(text.matchAll(PLACEHOLDERS), ([, name]) => [name, `[${name}]`]),
    )
    return formatMessage({ id }, values, { ignoreTag: true })
  })
  expect(shown).toEqual(mapTexts(messages, text => text.replace(PLACEHOLDERS, '[$1]')))
})
