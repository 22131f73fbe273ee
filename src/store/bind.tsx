import { type ComponentType, type FunctionComponent, memo, useMemo, useRef } from 'react'
import { shallowEqual, useSelector, useStore } from 'react-redux'
import type { Sendable } from './sendable'

// biome-ignore-start lint/suspicious/noExplicitAny: bounds that every selector and creator fits
type Readers = Readonly<Record<string, (state: any, own: any) => unknown>>
type Creators = Readonly<Record<string, (...args: any[]) => Sendable<any>>>
// biome-ignore-end lint/suspicious/noExplicitAny: as above

type Bound<Reads extends Readers, Sends extends Creators> = {
  readonly [Name in keyof Reads]: ReturnType<Reads[Name]>
} & {
  readonly [Name in keyof Sends]: (...args: Parameters<Sends[Name]>) => void
}

/**
 * A component that reads some props from the store and sends with others:
 * `bind({ name: getDriverUsername }, { announce: announceHosEvent })<{ title: string }>(({ title, name, announce }) => …)`.
 * It's drawn again only when one of its props has changed.
 */
export const bind =
  <Reads extends Readers, Sends extends Creators = Record<never, never>>(reads: Reads, sends?: Sends) =>
  <Own extends object = object>(View: ComponentType<Own & Bound<Reads, Sends>>): FunctionComponent<Own> => {
    const BoundView = (own: Own) => {
      const store = useStore()
      const sending = useMemo(
        () =>
          mapValues(sends ?? {}, creator => (...args: unknown[]) => {
            store.dispatch(creator(...args.filter(isNoEvent)) as never)
          }),
        [store],
      )
      const last = useRef<{ state: unknown; own: Own; values: object }>(undefined)
      const values = useSelector((state: unknown) => {
        const before = last.current
        if (before && before.state === state && shallowEqual(before.own, own)) return before.values
        const next = mapValues(reads, reader => reader(state, own))
        const kept = before && shallowEqual(before.values, next) ? before.values : next
        last.current = { state, own, values: kept }
        return kept
      })
      return <View {...own} {...(values as Bound<Reads, Sends>)} {...(sending as Bound<Reads, Sends>)} />
    }
    BoundView.displayName = `Bound(${View.displayName ?? View.name})`
    return memo(BoundView) as unknown as FunctionComponent<Own>
  }

/** A creator given as a click handler gets the event too, which belongs in no action. */
const isNoEvent = (value: unknown) =>
  !(value instanceof Event) && !(typeof value === 'object' && value !== null && 'nativeEvent' in value)

const mapValues = <Value, Result>(record: Readonly<Record<string, Value>>, map: (value: Value) => Result) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, map(value)]))
