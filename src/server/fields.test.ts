import { expect, test } from 'vitest'
import { dropOddFields } from './fields'

const water = { id: 7, key: '0007' }

test.each<[string, object, object]>([
  [
    'what fits, and what the app doesn’t know',
    { id: 7, color: 'red', new: [{ id: [] }, 8] },
    { id: 7, color: 'red', new: [{}, 8] },
  ],
  [
    'an empty text, and null only where it means no',
    { amount: null, sku: null, stops: null, newOrder: null, login: '', displayTrackingInfo: null },
    { login: '', displayTrackingInfo: null },
  ],
  [
    'numbers that come as texts',
    { id: '7', amount: '12.50', quantity: '-1' },
    { id: 7, amount: 12.5, quantity: -1 },
  ],
  [
    'ids that are no numbers, or larger ones',
    { id: 'A-7', orderInvoiceId: '90071992547409931' },
    { id: 'A-7', orderInvoiceId: '90071992547409931' },
  ],
  ['texts that come as numbers', { login: 15, zipCode: 10115 }, { login: '15', zipCode: '10115' }],
  ['no number', { quantity: 'many', amount: '', price: [1], tax: { value: 1 } }, {}],
  ['no text', { login: true, description: { text: 'Ann' }, date: ['2024-05-31'] }, {}],
  ['no id', { id: {}, orderInvoiceId: '' }, {}],
  ['no record', { sku: 7, location: 'Shop', driver: [water] }, {}],
  ['no list', { driverAssignments: 0, orders: water, tilesets: 'a' }, {}],
  [
    'lists in part',
    { orders: [null, 3, [], water], tilesets: [{}, 'a'] },
    { orders: [water], tilesets: ['a'] },
  ],
  [
    'ids of reasons that a manager approves, also where records are sent',
    { reasonsToUndeliverable: [3, '4', water, {}] },
    { reasonsToUndeliverable: [3, 4, 7] },
  ],
  [
    'at any depth',
    { stops: [{ location: { id: 1, consignees: [{ id: 2, name: [] }] } }] },
    { stops: [{ location: { id: 1, consignees: [{ id: 2 }] } }] },
  ],
])('keeps of an answer what the app can use: %s', (_, sent, kept) => {
  expect(dropOddFields([structuredClone(sent)])).toEqual([kept])
})
