/*
 * Builds dialog components from a plain description of texts and answers. The texts become
 * selectors, so an open dialog follows the state. Each answer holds something to send, and a tap
 * passes it to the store through `send`, which hands on what it gets.
 */
import type { FunctionComponent } from 'react'
import { useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { Dialog } from '../kit/Dialog'
import { bind } from '../store/bind'
import type { Sendable } from '../store/sendable'
import type { RootState } from '../store/state'
import styles from './TextDialog.module.css'

interface Answer {
  readonly label: TextKey
  readonly send: Sendable
}

/**
 * A function where the words depend on the state, as in `ClearQueuePopup`.
 */
type Text = TextKey | ((state: RootState) => TextKey)

interface TextDialog {
  readonly title?: Text
  readonly text: Text
  readonly positive: Answer
  readonly negative?: Answer
  /** For a tap outside. Without it only the buttons lead out. */
  readonly cancel?: Sendable
}

/**
 * Makes a selector of either form. A missing title stays undefined, which the drawing below relies
 * on.
 */
const keyOf = (text: Text | undefined) => (state: RootState) =>
  typeof text === 'function' ? text(state) : text

/** Makes a dialog that tells or asks something, with one or two buttons. */
export const createTextDialog = ({
  title,
  text,
  positive,
  negative,
  cancel,
}: TextDialog): FunctionComponent =>
  bind(
    { title: keyOf(title), text: keyOf(text) },
    { send: (sendable: Sendable) => sendable },
  )(({ title, text, send }) => {
    const { formatMessage } = useIntl()
    const toButton = (answer: Answer) => ({
      label: formatMessage({ id: answer.label }),
      // Only sends. Nothing here closes the dialog, so the answer has to, as both answers of
      // `ClearQueuePopup` do by resetting its state.
      onTap: () => send(answer.send),
    })
    // Without a title the text moves up into its place, and the place of the text stays empty.
    return (
      <Dialog
        title={
          title ? formatMessage({ id: title }) : <p className={styles.text}>{formatMessage({ id: text })}</p>
        }
        text={title && formatMessage({ id: text })}
        positive={toButton(positive)}
        negative={negative && toButton(negative)}
        onCancel={cancel && (() => send(cancel))}
      />
    )
  })
