import type english from './messages/en.json'

export type TextKey = keyof typeof english

declare global {
  namespace FormatjsIntl {
    /** Makes a text that doesn't exist an error of the compiler. */
    interface Message {
      ids: TextKey
    }
  }
}
