import { renderToStaticMarkup } from 'react-dom/server'
import { afterEach, expect, test, vi } from 'vitest'
import { useDebouncedTap } from './secondTap'

afterEach(() => {
  vi.useRealTimers()
})

interface ProbeProps {
  readonly onTap: () => void
  readonly receive: (tap: () => void) => void
}

function Probe({ onTap, receive }: ProbeProps) {
  receive(useDebouncedTap(onTap, 1000, 'Save'))
  return null
}

test('the first of several quick taps runs, and the next one after the pause', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const ran: string[] = []
  let tap = () => {}
  const onTap = () => ran.push(`at ${performance.now()}`)
  renderToStaticMarkup(
    <Probe
      onTap={onTap}
      receive={debounced => {
        tap = debounced
      }}
    />,
  )

  // Dropped taps don't make the pause longer.
  for (let time = 0; time <= 2400; time += 300) {
    tap()
    vi.advanceTimersByTime(300)
  }
  expect(ran).toEqual(['at 0', 'at 1200', 'at 2400'])
})
