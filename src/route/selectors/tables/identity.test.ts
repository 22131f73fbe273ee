import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { RootState } from '../../../store/state'
import { selectBulkStop, selectStop } from '../../actions'
import * as surface from '../../selectors'
import { load, makeRoute, makeStop, reduceAll } from '../../testRecords'

/** With those of lists. Functions of records are among them: what they make of a state doesn't matter. */
const selectors = Object.entries(surface).flatMap(([name, value]) =>
  typeof value === 'function'
    ? [[name, value] as const]
    : Object.entries(value).map(([member, selector]) => [`${name}.${member}`, selector] as const),
)
const select = (selector: unknown, state: RootState): unknown => {
  try {
    const value = (selector as (state: RootState) => unknown)(state)
    return typeof value === 'function' ? undefined : value
  } catch {
    return undefined
  }
}

test('no selector makes a list or record anew when something else changes', () => {
  const stops = [
    makeStop(1, { actualDeparture: '2024-05-10T08:00:00.000Z' }),
    makeStop(2, { actualArrival: '2024-05-10T08:10:00.000Z' }),
    makeStop(3),
  ]
  const route = reduceAll(
    undefined,
    load(makeRoute(stops)),
    selectStop({ id: 2, key: 'S2' }),
    selectBulkStop({ stopKeys: ['S3'] }),
  )
  const before = stateWith({ route })
  const after = { ...before, ui: { ...before.ui, isSideMenuOpen: true } }
  const renewed = selectors.filter(([, selector]) => select(selector, before) !== select(selector, after))
  expect(renewed.map(([name]) => name)).toEqual([])
})
