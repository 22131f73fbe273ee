/*
 * Draws the field for one survey question, chosen by the question's type. The answer itself is
 * held by the caller: fields get it as `value` and report changes through `onChange`, while
 * scanning and the camera are only requested here and answered elsewhere. Answers are a string, a
 * boolean or a list of strings, so each field converts between that and what its control needs.
 * The signature pad alone keeps state of its own, the lines drawn on it.
 */
import IconCamera from '@tabler/icons-react/icons/IconCamera'
import IconQrcode from '@tabler/icons-react/icons/IconQrcode'
import { type ComponentType, useState } from 'react'
import { useIntl } from 'react-intl'
import { Button } from '../../kit/Button'
import { CheckboxField } from '../../kit/CheckboxField'
import { PickerField } from '../../kit/PickerField'
import { SelectField } from '../../kit/SelectField'
import { SignaturePad } from '../../kit/SignaturePad'
import { StarRating } from '../../kit/StarRating'
import type { SignatureLine } from '../../kit/signatureLines'
import { TextArea } from '../../kit/TextArea'
import { TextField } from '../../kit/TextField'
import type { SurveyQuestion } from '../../server/operations/surveys'
import { isRecord } from '../../util/record'
import { type AnswerValue, readAnswer } from '../engine'
import styles from './QuestionView.module.css'

/**
 * Shared by every field so that they can stand in one table; `onChange` with undefined takes the
 * answer back.
 */
interface AnswerProps {
  readonly question: SurveyQuestion
  readonly value: AnswerValue | undefined
  readonly onChange: (value: AnswerValue | undefined) => void
  /** Reads the answer from a code. */
  readonly onScan: (prompt: string) => void
  readonly onTakePicture: () => void
}

/**
 * A boolean or a list shows as an empty field rather than as its text form.
 */
const textOf = (value: AnswerValue | undefined) => (typeof value === 'string' ? value : '')
const labelOf = ({ question = '', mandatory }: SurveyQuestion) => (mandatory ? `${question} *` : question)

/** As the phone's keyboard and pickers know them. */
const INPUTS: Readonly<
  Record<string, { readonly type?: string; readonly inputMode?: 'numeric' | 'decimal' }>
> = {
  INT: { inputMode: 'numeric' },
  DECIMAL: { inputMode: 'decimal' },
  DATE: { type: 'date' },
  DATE_TIME: { type: 'datetime-local' },
  TIME: { type: 'time' },
  EMAIL: { type: 'email' },
  URL: { type: 'url' },
}
/**
 * Types whose text field gets a scan button; dates, times, mail addresses and URLs go without.
 */
const SCANNED = ['TEXT', 'TOKEN', 'INT', 'DECIMAL']

function TextAnswer({ question, value, onChange, onScan }: AnswerProps) {
  const { formatMessage } = useIntl()
  const type = question.type ?? 'TEXT'
  const prompt = formatMessage({ id: 'loader.scan.items' })
  const scan = { icon: <IconQrcode />, label: prompt, onTap: () => onScan(prompt) }
  return (
    <TextField
      {...INPUTS[type]}
      label={labelOf(question)}
      value={textOf(value)}
      onChange={typed => {
        // Undefined means the text doesn't fit the type, and the change is dropped: an INT at "12"
        // ignores "12a". A DECIMAL typed as "3,5" is passed on as "3.5". An empty text fits, so a
        // field can be cleared.
        const text = readAnswer(question, typed)
        if (text !== undefined) onChange(text)
      }}
      action={SCANNED.includes(type) ? scan : undefined}
    />
  )
}

/**
 * The value is also the label, because answers are later matched against the domain by value.
 * Entries without a value are left out.
 */
const choicesOf = ({ surveyQuestionDomain = [] }: SurveyQuestion) =>
  surveyQuestionDomain.flatMap(({ value }) => (value ? [{ value, label: value }] : []))

function ChoiceAnswer({ question, value, onChange }: AnswerProps) {
  const { formatMessage } = useIntl()
  return (
    <SelectField
      label={labelOf(question)}
      options={choicesOf(question)}
      value={textOf(value)}
      placeholder={formatMessage({ id: 'survey.selectAnOption' })}
      onChange={onChange}
    />
  )
}

function ChoicesAnswer({ question, value, onChange }: AnswerProps) {
  // Anything but a list, such as a question not answered yet, means that nothing is ticked.
  const chosen = Array.isArray(value) ? (value as readonly string[]) : []
  // Each tick passes on a whole new list. The choice is taken out first and added at the end if
  // ticked, so it can't occur twice: from a and b, unticking a gives b, and ticking it again gives
  // b, a. Unticking the last one leaves an empty list, which the engine counts as no answer.
  return choicesOf(question).map(choice => (
    <CheckboxField
      key={choice.value}
      label={choice.label}
      value={chosen.includes(choice.value)}
      onChange={isChosen =>
        onChange([...chosen.filter(other => other !== choice.value), ...(isChosen ? [choice.value] : [])])
      }
    />
  ))
}

function EntityAnswer({ question, value, onChange }: AnswerProps) {
  const { formatMessage } = useIntl()
  // Ids become strings, since an answer can't be a number. The label skips whichever part is
  // missing: key A1 with description Dock reads "A1 - Dock", without a description just "A1".
  const options = (question.entitiesData ?? []).filter(isRecord).map(({ id, key, description }) => ({
    value: String(id),
    label: [key, description].filter(Boolean).join(' - '),
  }))
  return (
    <PickerField
      label={labelOf(question)}
      options={options}
      value={textOf(value)}
      placeholder={formatMessage({ id: 'survey.selectAnOption' })}
      searchPlaceholder={formatMessage({ id: 'DetailListForm.Search' })}
      emptyText={formatMessage({ id: 'loader.nothing.found' })}
      onChange={onChange}
    />
  )
}

function SignatureAnswer({ question, value, onChange }: AnswerProps) {
  // The lines are needed to redraw the pad; the answer holds only the picture made of them. They
  // start empty on each mount, even if a signature was given before.
  const [lines, setLines] = useState<readonly SignatureLine[]>([])
  return (
    <>
      <SignaturePad
        label={labelOf(question)}
        value={lines}
        onChange={(drawn, picture) => {
          setLines(drawn)
          // A cleared pad must take the answer back, or a picture of nothing would pass for a
          // signature.
          onChange(drawn.length > 0 ? picture : undefined)
        }}
      />
      {/* Who comes back to the question finds what was signed, below the pad: that must not move under the finger. */}
      {value && lines.length === 0 && <img className={styles.picture} src={textOf(value)} alt="" />}
    </>
  )
}

function PhotoAnswer({ value, onTakePicture }: AnswerProps) {
  const { formatMessage } = useIntl()
  return (
    <>
      {value && <img className={styles.picture} src={textOf(value)} alt="" />}
      <Button
        label={formatMessage({ id: 'pod.photo' })}
        icon={<IconCamera />}
        isBlock
        onTap={onTakePicture}
      />
    </>
  )
}

const LongTextAnswer = ({ question, value, onChange }: AnswerProps) => (
  <TextArea label={labelOf(question)} value={textOf(value)} onChange={onChange} />
)

/** What isn't here is typed as a text. */
const ANSWERS: Readonly<Record<string, ComponentType<AnswerProps>>> = {
  // An untouched box looks the same as an unticked one, but its value is undefined, not false, and
  // only false counts as a given answer.
  CHECKBOX: ({ question, value, onChange }) => (
    <CheckboxField label={labelOf(question)} value={value === true} onChange={onChange} />
  ),
  PICKLIST: ChoiceAnswer,
  SKU: ChoiceAnswer,
  PICKLIST_MULTISELECT: ChoicesAnswer,
  ENTITY: EntityAnswer,
  TEXT_AREA: LongTextAnswer,
  TEXT_AREA_LONG: LongTextAnswer,
  // The rating travels as text, "4" for four stars. Without an answer the text is empty and
  // `Number` makes 0 of it, so no star is lit.
  RATING: ({ question, value, onChange }) => (
    <StarRating
      label={labelOf(question)}
      count={5}
      rating={Number(textOf(value))}
      onRate={stars => onChange(String(stars))}
    />
  ),
  PHOTO: PhotoAnswer,
  SIGNATURE: SignatureAnswer,
}

/** The fields of the others say themselves what is asked. */
const WITHOUT_LABEL = ['PHOTO', 'PICKLIST_MULTISELECT']

interface QuestionViewProps extends AnswerProps {
  readonly parentAnswer?: string
}

export function QuestionView({ parentAnswer, ...answer }: QuestionViewProps) {
  const { question } = answer
  const type = question.type ?? ''
  // The components in the table are created once. Building one during rendering would give it a
  // new identity each time, and React would remount the field, losing focus and drawn lines.
  const Answer = ANSWERS[type] ?? TextAnswer
  return (
    <div className={styles.question}>
      {parentAnswer && <p className={styles.above}>{parentAnswer}</p>}
      {WITHOUT_LABEL.includes(type) && <h2 className={styles.text}>{labelOf(question)}</h2>}
      <Answer {...answer} />
    </div>
  )
}
