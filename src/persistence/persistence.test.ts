import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createMemoryStorage, type KeyValueStorage } from '../platform/storage'
import { createPersistence } from './engine'

interface State {
  readonly queue: { readonly normalPriorityRequests: readonly { position: number; name: string }[] }
  readonly route: {
    readonly entities: { readonly entities: Readonly<Record<string, object>> }
    readonly day: string
  }
  readonly notice: string
}

const state: State = {
  queue: { normalPriorityRequests: [] },
  route: { entities: { entities: { stops: { 1: { id: 1 } }, orders: { 7: { id: 7 } } } }, day: 'Monday' },
  notice: 'gone after a restart',
}
const item = (position: number) => ({ position, name: `write ${position}` })

function create(storage: KeyValueStorage) {
  return createPersistence<State>({
    storage,
    schemaVersion: 19,
    storing: { queue: whole => whole, route: whole => whole, notice: false },
    writeAfter: 10_000,
    isUrgent: (next, written) => next.queue !== written?.queue,
    onWritten: () => {},
  })
}

describe('stored state', () => {
  let storage: KeyValueStorage
  beforeEach(() => {
    vi.useFakeTimers()
    storage = createMemoryStorage()
  })
  afterEach(() => {
    vi.useRealTimers()
  })

  it('writes nothing before it was read, then what is queued at once and the rest within ten seconds', async () => {
    const write = vi.spyOn(storage, 'write')
    const persistence = create(storage)
    persistence.changed(state)
    await persistence.flush()
    expect(write).not.toHaveBeenCalled()

    await persistence.read()
    persistence.open()
    persistence.changed(state)
    await vi.advanceTimersByTimeAsync(10)
    expect(write).toHaveBeenCalledTimes(1)

    const later = { ...state, route: { ...state.route, day: 'Tuesday' } }
    persistence.changed(later)
    await vi.advanceTimersByTimeAsync(9_000)
    expect(write).toHaveBeenCalledTimes(1)
    await vi.advanceTimersByTimeAsync(1_000)
    expect([...(write.mock.lastCall?.[0].keys() ?? [])]).toEqual(['state/route'])
    const { notice: _, ...stored } = later
    expect(await create(storage).read()).toEqual({ ...stored, schemaVersion: 19 })
  })

  it('keeps the order of a long queue, writes only its new items and takes away those that were sent', async () => {
    const persistence = create(storage)
    persistence.open()
    const items = Array.from({ length: 12 }, (_, index) => item(index + 1))
    persistence.changed({ ...state, queue: { normalPriorityRequests: items } })
    await persistence.flush()
    const write = vi.spyOn(storage, 'write')
    persistence.changed({ ...state, queue: { normalPriorityRequests: [...items.slice(1), item(13)] } })
    await persistence.flush()
    expect([...(write.mock.lastCall?.[0] ?? [])].filter(([key]) => key !== 'state/queue')).toEqual([
      ['state/queue/normalPriorityRequests/000000000013', item(13)],
      ['state/queue/normalPriorityRequests/000000000001', undefined],
    ])
    const { queue } = await create(storage).read()
    expect(queue).toEqual({ normalPriorityRequests: [...items.slice(1), item(13)] })
  })

  it('takes the one record of an older app, and leaves its queue when nothing else can be used', async () => {
    const old = { schemaVersion: 5, queue: { requests: ['a write'] }, route: 'broken' }
    await storage.write(new Map([['state', old]]))
    const persistence = create(storage)
    expect(await persistence.read()).toEqual(old)
    await persistence.keepOnlyQueue()
    expect(await create(storage).read()).toEqual({ schemaVersion: 5, queue: old.queue })
  })

  it('tries again by itself after a failed write, less and less often', async () => {
    const persistence = create(storage)
    persistence.open()
    const write = vi.spyOn(storage, 'write').mockRejectedValue(new Error('disk full'))
    persistence.changed(state)
    await persistence.flush()
    for (let second = 0; second < 600; second++) {
      persistence.changed({ ...state, notice: `${second}` })
      await vi.advanceTimersByTimeAsync(1000)
    }
    expect(write.mock.calls.length).toBeGreaterThan(10)
    expect(write.mock.calls.length).toBeLessThan(20)

    write.mockRestore()
    await vi.advanceTimersByTimeAsync(60_000)
    expect(await create(storage).read()).toMatchObject({ route: state.route })
  })
})
