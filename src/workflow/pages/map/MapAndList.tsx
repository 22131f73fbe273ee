import { type ReactNode, useEffect } from 'react'

interface MapAndListProps {
  readonly map: ReactNode
  /** With a search field. */
  readonly list: ReactNode
  readonly isSearching: boolean
  readonly startSearch: () => void
  readonly endSearch: () => void
}

/**
 * While the driver types, the keyboard leaves no room for a map. It comes back once the driver has left the list too,
 * whose buttons would slip away from under the finger.
 */
export function MapAndList({ map, list, isSearching, startSearch, endSearch }: MapAndListProps) {
  // What goes with its page loses the focus without a word.
  useEffect(() => () => endSearch(), [endSearch])
  return (
    <>
      {!isSearching && map}
      <search
        onFocus={({ target }) => target instanceof HTMLInputElement && startSearch()}
        onBlur={({ currentTarget, relatedTarget }) => !currentTarget.contains(relatedTarget) && endSearch()}
      >
        {list}
      </search>
    </>
  )
}
