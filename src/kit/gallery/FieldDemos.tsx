import IconBarcode from '@tabler/icons-react/icons/IconBarcode'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import { useState } from 'react'
import { Controller, useForm } from 'react-hook-form'
import { Button } from '../Button'
import { CheckboxField } from '../CheckboxField'
import { DateField } from '../DateField'
import { Form } from '../Form'
import { NumberField } from '../NumberField'
import { PickerField } from '../PickerField'
import { SelectField } from '../SelectField'
import { TextArea } from '../TextArea'
import { TextField } from '../TextField'
import { useFormHandle } from '../useFormHandle'
import { Demo, doNothing } from './Demo'
import styles from './Gallery.module.css'

const REASONS = [
  { value: '1', label: 'Ware beschädigt' },
  { value: '2', label: 'Kunde nicht angetroffen' },
]
const BANKS = Array.from({ length: 400 }, (_, index) => ({ value: `${index}`, label: `Sparkasse ${index}` }))

const EQUIPMENT_ERRORS: Readonly<Record<string, string>> = {
  required: 'Dieses Feld ist ein Pflichtfeld',
  equipmentNotFound: 'Ausrüstung nicht gefunden',
}

/** With react-hook-form: errors are kept by their kind, and the handle is what others get. */
function EquipmentForm() {
  const form = useForm({ defaultValues: { equipment: '' } })
  const handle = useFormHandle(form, () => form.setError('equipment', { type: 'equipmentNotFound' }))
  return (
    <Form onSubmit={handle.submit}>
      <Controller
        control={form.control}
        name="equipment"
        rules={{ required: true }}
        render={({ field, fieldState: { error } }) => (
          <TextField
            {...field}
            label="Ausrüstung"
            icon={<IconTruck />}
            error={error && EQUIPMENT_ERRORS[error.type]}
            action={{
              icon: <IconBarcode />,
              label: 'Scannen',
              onTap: () => handle.setValue('equipment', 'LKW-4711'),
            }}
          />
        )}
      />
      <Button variant="main" label="Route laden" onTap={handle.submit} />
    </Form>
  )
}

function FieldsDemo() {
  const [quantity, setQuantity] = useState(12)
  const [weight, setWeight] = useState(2.5)
  const [date, setDate] = useState('')
  const [comment, setComment] = useState('Bitte am Hintereingang klingeln.')
  const [reason, setReason] = useState('')
  const [bank, setBank] = useState('7')
  const [isOn, setIsOn] = useState(true)
  return (
    <Form onSubmit={doNothing}>
      <NumberField label="Menge" unit="Kisten" value={quantity} onChange={setQuantity} max={20} />
      <NumberField
        label="Gewicht"
        value={weight}
        onChange={setWeight}
        format={value => value.toFixed(2).replace('.', ',')}
        parse={text => Number(text.replace(/\D/g, '')) / 100}
        error={weight === 0 && 'Die eingegebene Menge ist ungültig'}
      />
      <DateField label="Fälligkeitsdatum" format="dd/MM/yyyy" value={date} onChange={setDate} />
      <SelectField
        label="Grund"
        placeholder="Grund auswählen"
        options={REASONS}
        value={reason}
        onChange={setReason}
      />
      <PickerField
        label="Bank"
        options={BANKS}
        value={bank}
        onChange={setBank}
        searchPlaceholder="Suchen ..."
        emptyText="Keine Ergebnisse"
      />
      <TextArea label="Kommentar" maxLength={250} value={comment} onChange={setComment} />
      <TextField label="Server" value="https://example.test" readOnly onChange={doNothing} />
      <CheckboxField label="Ich bestätige die Richtigkeit der Angaben" value={isOn} onChange={setIsOn} />
    </Form>
  )
}

export const FieldDemos = () => (
  <>
    <Demo name="Button">
      <div className={styles.stack}>
        <Button variant="main" icon={<IconCheck />} label="Liefern" onTap={doNothing} />
        <Button variant="main" isBusy icon={<IconCheck />} label="Liefern" onTap={doNothing} />
        <Button variant="main" isDisabled icon={<IconCheck />} label="Liefern" onTap={doNothing} />
        <Button label="Abbrechen" onTap={doNothing} />
        <Button variant="danger" icon={<IconTrash />} label="Daten löschen" onTap={doNothing} />
      </div>
      <div className={styles.row}>
        <Button variant="flat" icon={<IconBarcode />} label="Artikel scannen" onTap={doNothing} />
        <Button variant="flat" isBusy icon={<IconBarcode />} label="Artikel scannen" onTap={doNothing} />
        <Button variant="flat" isDisabled icon={<IconBarcode />} label="Artikel scannen" onTap={doNothing} />
        <Button variant="flat" label="Passwort vergessen" onTap={doNothing} />
      </div>
    </Demo>
    <Demo name="Form with a handle">
      <EquipmentForm />
    </Demo>
    <Demo name="All fields">
      <FieldsDemo />
    </Demo>
  </>
)
