import IconBottle from '@tabler/icons-react/icons/IconBottle'
import IconPackage from '@tabler/icons-react/icons/IconPackage'
import { useState } from 'react'
import { AmountField } from '../AmountField'
import { Form } from '../Form'
import { ListRow } from '../ListRow'
import { QuantityField } from '../QuantityField'
import { RowFields } from '../RowFields'
import { Demo, doNothing } from './Demo'

const MAXIMUM = 1500

function AmountDemo() {
  const [amount, setAmount] = useState(12.3)
  return (
    <Form onSubmit={doNothing}>
      {['de', 'en'].map(locale => (
        <AmountField
          key={locale}
          label={`Betrag (${locale})`}
          locale={locale}
          currency="EUR"
          value={amount}
          onChange={next => next <= MAXIMUM && setAmount(next)}
          description={`Höchstens ${MAXIMUM}`}
        />
      ))}
      <AmountField label="Rechnungsbetrag" locale="de" value={1234.565} onChange={doNothing} disabled />
    </Form>
  )
}

function QuantityDemo() {
  const [{ cases, bottles, weight }, setQuantities] = useState({ cases: 3, bottles: 0, weight: 2.5 })
  const change = (key: string, value: number) => setQuantities(before => ({ ...before, [key]: value }))
  return (
    <Form onSubmit={doNothing}>
      <QuantityField
        label="Menge"
        locale="de"
        quantities={[
          { key: 'cases', unit: 'Kisten', icon: <IconPackage />, value: cases, max: 20 },
          { key: 'bottles', unit: 'Flaschen', icon: <IconBottle />, value: bottles },
          { key: 'weight', unit: 'Kilogramm', value: weight, decimals: 2 },
        ]}
        onChange={change}
      />
      <ListRow title="4711 Leergut" subtitle="Flaschen, 0,7 l" right="1,20 €">
        <RowFields>
          <QuantityField
            label="Abgeholt"
            locale="de"
            quantities={[
              { key: 'cases', unit: 'Kisten', aside: '/ 12', value: cases },
              { key: 'bottles', unit: 'Flaschen', aside: '/ 5', value: bottles },
            ]}
            onChange={change}
            error={bottles === 0 && 'Die eingegebene Menge ist ungültig'}
          />
        </RowFields>
      </ListRow>
    </Form>
  )
}

export const NumberDemos = () => (
  <>
    <Demo name="QuantityField">
      <QuantityDemo />
    </Demo>
    <Demo name="AmountField">
      <AmountDemo />
    </Demo>
  </>
)
