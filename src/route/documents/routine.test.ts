import { expect, test } from 'vitest'
import { runRoutine } from '../../app/testStore'
import { FETCH_BILLING_APPLIED_RULE, FETCH_MOBILE_DOCUMENT_TEMPLATE } from '../actions'
import { act } from '../testRecords'
import { documentsRoutine } from './routine'

test('the office hears which of its rules the phone cannot read', () => {
  const faults: string[] = []
  const { send } = runRoutine(documentsRoutine, {
    reports: { reportFault: (error: Error) => faults.push(error.message) },
  })
  send(
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, {
      args: {},
      data: [
        { id: 1, filter: 'Object.keys(order).length' },
        { id: 2, filter: 'true', orderTaxFormula: 'price * 2' },
      ],
    }),
    act(FETCH_MOBILE_DOCUMENT_TEMPLATE.SUCCEEDED, {
      args: {},
      data: [
        { id: 3, filter: 'route.key' },
        { id: 4, filter: 'stop.orders.length > 0' },
      ],
    }),
  )
  expect(faults).toEqual([
    'Billing rule 1, filter: keys',
    'Billing rule 2, orderTaxFormula: price',
    'Mobile document 3, filter: route',
  ])
})
