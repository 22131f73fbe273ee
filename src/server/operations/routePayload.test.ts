import { expect, test } from 'vitest'
import { routeLoadPayload } from './routePayload'

const everything = {
  billingRulesEnabled: true,
  mobileDocumentsEnabled: true,
  orderWithKeyEnabled: true,
  signatureReasonCodeEnabled: true,
  isForroEnabled: true,
  payloadFilter: {},
}

/** How many fields are asked for: route, stops, payments, loans, locations, orders, line items, materials. */
test.each([
  ['a first load', {}, [125, 62, 34, 46, 55, 27, 36, 15]],
  ['a reload', { hasLoadedRouteBefore: true }, [31, 61, 2, 46, 55, 27, 36]],
  ['a first load with everything', everything, [155, 63, 36, 57, 65, 48, 51, 24]],
  ['a reload with everything', { ...everything, hasLoadedRouteBefore: true }, [44, 62, 2, 57, 65, 48, 51]],
])('%s', (_, options, sizes) => {
  const { routeId, ...lists } = routeLoadPayload({ routeId: 1, ...options })
  expect(Object.values(lists).map(list => list.length)).toEqual(sizes)
})

test('the sequence of the stops is asked for once, or on demand', () => {
  const stopFields = (options: object) => routeLoadPayload({ routeId: 1, ...options }).stopFilters
  expect(stopFields({})).toContain('plannedSequenceNum')
  expect(stopFields({ hasLoadedRouteBefore: true })).not.toContain('plannedSequenceNum')
  expect(
    stopFields({ hasLoadedRouteBefore: true, payloadFilter: { stopFilters: ['plannedSequenceNum'] } }),
  ).toContain('plannedSequenceNum')
})
