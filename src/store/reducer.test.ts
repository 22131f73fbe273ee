/*
 * Checks how cases are combined into a reducer and how a small reducer is lifted into a bigger
 * state. Identity matters as much as content: an action that changes nothing must give back the
 * same object.
 */
import { describe, expect, it } from 'vitest'
import { type ActionType, action } from './action'
import { createReducer, on, replaceOn, within } from './reducer'
import { createRequestActionSet } from './requestActionSet'

interface Lamp {
  readonly isOn: boolean
  readonly colours: readonly string[]
}
interface Room {
  readonly name: string
  readonly lamp?: Lamp
}

const SWITCH = 'lamp/SWITCH' as ActionType<boolean>
const PAINT = 'lamp/PAINT' as ActionType<{ colour: string }>
const FETCH = createRequestActionSet<{ id: number }, Lamp>('lamp', 'FETCH')

/**
 * PAINT has two cases: the first adds the colour, the last then switches the lamp on, so painting
 * the initial lamp red gives both.
 */
const lamp = createReducer<Lamp>(
  { isOn: false, colours: [] },
  on(SWITCH, (draft, isOn) => {
    draft.isOn = isOn
  }),
  on([PAINT], (draft, { colour }) => {
    draft.colours.push(colour)
  }),
  on(FETCH.SUCCEEDED, (_, { data }) => data),
  replaceOn(PAINT, state => ({ ...state, isOn: true })),
)

describe('createReducer', () => {
  it('runs every case of a type in order and gives the very same state when nothing changes', () => {
    const red = lamp(undefined, action(PAINT)({ colour: 'red' }))
    expect(red).toEqual({ isOn: true, colours: ['red'] })
    // Assigning the value a draft already has is no change, so immer returns the original.
    expect(lamp(red, action(SWITCH)(true))).toBe(red)
    expect(lamp(red, { type: 'other', payload: undefined })).toBe(red)
  })

  it('sees a smaller state through a key of a bigger one, also when it is not there yet', () => {
    const room = createReducer<Room>({ name: 'hall' }, within('lamp', lamp))
    const before = room(undefined, { type: 'start', payload: undefined })
    // The missing lamp is read as its initial state, which is already off, so no `lamp` key is
    // added.
    expect(room(before, action(SWITCH)(false))).toBe(before)
    expect(room(before, action(SWITCH)(true))).toEqual({ name: 'hall', lamp: { isOn: true, colours: [] } })
  })
})
