import { describe, expect, it } from 'vitest'
import {
  getClonedStopIcon,
  getGroupTitle,
  getItemTitle,
  getOrderSubtitle,
  getOwnFields,
  getSkuTitleWithKey,
  getSpecialStopType,
  getStopAddress,
  getStopTitle,
} from './titles'

const intl = {
  formatMessage: ({ id }: { readonly id?: string }) => id,
  formatNumber: (amount: number, { currency }: { readonly currency: string }) =>
    `${amount.toFixed(2)} ${currency}`,
} as unknown as Parameters<typeof getOrderSubtitle>[2]
const cash = { description: 'Cash', amount: 12.5 }

describe('how records are called', () => {
  it.each([
    ['a customer', getStopTitle({ location: { key: 'C1', description: 'Market' } }), 'C1 - Market'],
    [
      'a pause',
      getStopTitle({ stopType: { type: 'PAID_BREAK', description: 'Lunch' } }),
      'PAID_BREAK - Lunch',
    ],
    ['a stop of which nothing is known', getStopTitle({}), ''],
    ['a product', getSkuTitleWithKey({ key: '000120', description: 'Water' }), '120 Water'],
    ['a group of products without a key', getSkuTitleWithKey({ description: 'N/A' }), 'N/A'],
    [
      'an item, cut',
      getItemTitle({ type: 'ORDER', entity: { id: 1, number: '9'.repeat(30) } }),
      `${'9'.repeat(27)}...`,
    ],
    [
      'a group, which has more space',
      getGroupTitle({ type: 'ORDER', entity: { id: 1, number: '9'.repeat(30) } }),
      '9'.repeat(30),
    ],
    ['a brand', getGroupTitle({ type: 'BRAND', entity: { id: 'Spring' } }), 'Spring'],
    [
      "the company's own fields",
      getOwnFields({ udfs: [{ key: 'LOTNO', value: '4711' }, { key: 'EXP' }, { value: 'cool' }] }),
      'LOT 4711 · cool',
    ],
    ['a manifest line', getItemTitle({ type: 'MANIFEST', entity: { id: 7 } }), '7'],
  ])('%s', (_, title, expected) => {
    expect(title).toBe(expected)
  })
})

it('an address has only what is known', () => {
  const location = { addressLine1: 'Main St 1', addressLine2: 'Gate 2', city: 'Springfield', country: 'US' }
  expect(getStopAddress({ location })).toBe('Main St 1, Gate 2 - Springfield')
  expect(getStopAddress({ location }, true)).toBe('Main St 1, Gate 2 - Springfield - US')
  expect(getStopAddress({})).toBe('')
})

describe('the note of an order', () => {
  it.each([
    ['its description first', { description: 'Fragile', paymentDescription: [cash] }, 'Fragile'],
    [
      'a line for each payment',
      { paymentDescription: [cash, { description: 'Card', amount: 7 }] },
      'Cash | 12.50 USD\nCard | 7.00 USD',
    ],
    [
      'sold on the road',
      { newOrder: true, paymentDescription: [{ description: '', amount: 3 }] },
      'driver.resale | 3.00 USD',
    ],
    ['sold, and not priced yet', { newOrder: true }, 'driver.resale'],
    ['nothing', {}, ''],
  ])('%s', (_, order, expected) => {
    expect(getOrderSubtitle(order, 'USD', intl)).toBe(expected)
  })
})

it('special stops have icons of their own', () => {
  const iconOf = (type: string) => getSpecialStopType({ stopType: { type } })
  expect(['PAID_WAIT', 'UNPAID_OVERNIGHT', 'DEPOT', 'DELIVERY'].map(iconOf)).toEqual([
    'vl-paid-wait',
    'vl-unpaid-overnight',
    'vl-depot',
    undefined,
  ])
  expect([getClonedStopIcon({ key: 'S1-clone' }), getClonedStopIcon({ key: 'S1' })]).toEqual(['clone-', ''])
})
