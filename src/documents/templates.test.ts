import { expect, test } from 'vitest'
import { getMobileDocumentTemplatesForStop } from '../route/rules/documentsForStop'
import { evaluateTemplateExpression, hasOnlyEmptyLists, renderDocumentTemplate } from './templates'

const data = {
  name: 'bill',
  order: { number: 'N-7', total: '10.00' },
  stop: null,
  skuList: [
    { key: 'COLA', price: 1.1, number: 'own' },
    { key: 'Beer & more', price: 2 },
  ],
}

test.each([
  ['{{name}} {{order.number}}{{#stop}}, {{key}}{{/stop}}', 'bill N-7'],
  ['{{#skuList}}{{key}};{{/skuList}}', 'COLA;Beer &amp; more;'],
  [
    '{{#skuList}}{{#applyCalculation}}data.order.number + ":" + data.price * 3 + " "{{/applyCalculation}}{{/skuList}}',
    'N-7:3.3 N-7:6 ',
  ],
  [
    '{{#applyCalculation}}data.skuList.reduce((sum, row) => sum + row.price, +data.order.total){{/applyCalculation}}',
    '13.1',
  ],
  ['{{#skuList}}{{#applyCalculation}}data.name{{/applyCalculation}}{{/skuList}}', ''],
  [
    '{{#applyCalculation}}data.order{{/applyCalculation}}{{#applyCalculation}}alert(1){{/applyCalculation}}',
    '',
  ],
  ['{{#skuList}}never closed', '{{#skuList}}never closed'],
  ['{{#order.constructor.constructor}}return 1{{/order.constructor.constructor}}', ''],
])('%s', (template, text) => {
  expect(renderDocumentTemplate(template, data)).toBe(text)
})

test.each([
  ['a list with something in it', '<th>Item</th>{{#skuList}}{{key}}{{/skuList}}{{#gone}}{{/gone}}', false],
  ['empty lists only', '<th>{{name}}</th>{{# gone }}{{key}}{{/ gone }}', true],
  ['no list at all', 'Please sign here', false],
])('whether a document has anything to tell: %s', (_, template, isEmpty) => {
  expect(hasOnlyEmptyLists(template, { ...data, gone: [] })).toBe(isEmpty)
})

test('calculations in lists see the shared fields that the document names', () => {
  const template =
    '{{#rows}}{{#applyCalculation}}data.allPayments.length + data.n{{/applyCalculation}}{{/rows}}'
  expect(renderDocumentTemplate(template, { rows: [{ n: 5 }], allPayments: [1, 2] }, ['allPayments'])).toBe(
    '7',
  )
})

test.each([
  ["'Invoice ' + order.number", 'Invoice N-7'],
  ['Thank you for your order', 'Thank you for your order'],
  ['Invoice', 'Invoice'],
  ['order', 'order'],
  ['order.missing', ''],
  ['', ''],
])('the subject %s', (value, subject) => {
  expect(evaluateTemplateExpression({ template: { value }, order: data.order })).toBe(subject)
})

test('documents that a stop refuses are left out', () => {
  const filters = [
    'stop.returned',
    'stop.missing',
    'not a filter',
    undefined,
    'stop.key === "S1"',
    'stop.key !== "S1"',
  ]
  const mobileDocumentTemplates = filters.map((filter, id) => ({ id, filter }))
  const kept = getMobileDocumentTemplatesForStop({
    mobileDocumentTemplates,
    stop: { key: 'S1', returned: false },
  })
  expect(kept.map(({ id }) => id)).toEqual([1, 2, 3, 4])
})
