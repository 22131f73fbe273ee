import type { Reducer } from '../store/reducer'
import type { RootState } from '../store/state'

/** When the day began on the phone's calendar, by the app's clock: what counts days is made anew only at midnight. */
export const reducer: Reducer<number> = Object.assign(
  (today = 0, { at }: { readonly at?: number }) =>
    at === undefined ? today : new Date(at).setHours(0, 0, 0, 0),
  { initialState: 0, cases: [] },
)

export const toStored = false

export const getToday = ({ today }: RootState): number => today

declare module '../store/state' {
  interface RootState {
    readonly today: number
  }
}
