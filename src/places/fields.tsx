import { useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { CheckboxField } from '../kit/CheckboxField'
import { SelectField } from '../kit/SelectField'
import { TextField } from '../kit/TextField'
import { changeDeliveryDays } from '../route/actions'
import type { PickListOption } from '../route/actions/location'
import { getErrors, getSelectedDays } from '../route/selectors'
import type { Id } from '../server/records'
import type { Action } from '../store/action'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'

// The fields of a new location: each reads and writes its own value, so that typing draws nothing else.

type Read<Value> = (state: RootState) => Value
type Change<Value> = (value: Value) => Action<unknown>

const isMarked =
  (mark = '') =>
  (state: RootState) =>
    getErrors(state)[mark] ?? false

interface TextRules {
  /** What's longer isn't taken. */
  readonly limit: number
  readonly type?: 'tel' | 'email'
  /** Its mark while it's missing. */
  readonly mark?: string
}

export const textField = (
  label: TextKey,
  value: Read<string>,
  change: Change<string>,
  { limit, type, mark }: TextRules,
) =>
  bind(
    { value, error: isMarked(mark) },
    { change },
  )(({ value, error, change }) => (
    <TextField
      id={label}
      type={type}
      label={useIntl().formatMessage({ id: label })}
      value={value}
      error={error}
      autoComplete="off"
      onChange={text => text.length <= limit && change(text)}
    />
  ))

interface Choice {
  readonly id: Id | string
  readonly key?: string
  readonly description?: string
  /** In place of the description where the app has a text of its own. */
  readonly textKey?: TextKey
}

export const choiceField = (
  label: TextKey,
  choices: Read<readonly Choice[]>,
  chosen: Read<PickListOption>,
  change: Change<PickListOption>,
  mark?: string,
) =>
  bind(
    { choices, chosen, error: isMarked(mark) },
    { change },
  )(({ choices, chosen, error, change }) => {
    const { formatMessage } = useIntl()
    const options = choices.map(({ id, key = '', description, textKey }) => ({
      value: String(id),
      label: textKey ? formatMessage({ id: textKey }) : description || key,
    }))
    return (
      <SelectField
        id={label}
        label={formatMessage({ id: label })}
        placeholder={formatMessage({ id: 'loader.select' })}
        options={options}
        value={String(chosen.value ?? '')}
        error={error}
        onChange={picked => {
          const index = options.findIndex(({ value }) => value === picked)
          change(index < 0 ? {} : { value: choices[index]?.id, label: options[index]?.label })
        }}
      />
    )
  })

const PHONE_TYPES: readonly Choice[] = [
  { id: '0', textKey: 'phoneType.workPhone' },
  { id: '1', textKey: 'phoneType.homePhone' },
  { id: '3', textKey: 'phoneType.cellularPhone' },
  { id: '4', textKey: 'phoneType.fax' },
]
export const getPhoneTypes = () => PHONE_TYPES

export const dayField = (label: TextKey, day: string) =>
  bind(
    { days: getSelectedDays },
    { changeDeliveryDays },
  )(({ days, changeDeliveryDays }) => (
    <CheckboxField
      label={useIntl().formatMessage({ id: label })}
      value={days[day] ?? false}
      onChange={isChecked => changeDeliveryDays(day, isChecked)}
    />
  ))
