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
  const read = async () => (await create(storage).read()).record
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
    expect(await read()).toEqual({ ...stored, schemaVersion: 19 })
  })

  it('hands over what changed during a write when the page closes, and nothing that was only in between', async () => {
    const persistence = create(storage)
    persistence.open()
    const queueOf = (...positions: number[]) => ({
      ...state,
      queue: { normalPriorityRequests: positions.map(item) },
    })
    // A database takes writes in their order, however long each lasts.
    const { write } = storage
    let last = Promise.resolve()
    storage.write = changes => {
      last = last.then(() => new Promise(resolve => setTimeout(resolve, 100))).then(() => write(changes))
      return last
    }
    persistence.changed(queueOf(1, 2))
    persistence.flush()
    persistence.changed(queueOf(2, 3))
    persistence.leave()
    // From now on nothing of the page runs any more.
    persistence.close()
    await vi.advanceTimersByTimeAsync(200)
    expect((await read()).queue).toEqual(queueOf(2, 3).queue)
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
    const { record } = await create(storage).read()
    expect(record.queue).toEqual({ normalPriorityRequests: [...items.slice(1), item(13)] })
  })

  it('writes of a big table only the piece that has changed, and puts it together again', async () => {
    const tableOf = (count: number) =>
      Object.fromEntries(Array.from({ length: count }, (_, id) => [id + 1, { id: id + 1 }]))
    const withStops = (stops: object) => ({
      ...state,
      route: { ...state.route, entities: { entities: { stops } } },
    })
    const stops = tableOf(250)
    const persistence = create(storage)
    persistence.open()
    persistence.changed(withStops(stops))
    await persistence.flush()

    // After a restart too.
    const next = create(storage)
    const { record } = await next.read()
    expect(record.route).toEqual(withStops(stops).route)
    next.open()
    next.changed(record as unknown as State)
    await next.flush()
    const write = vi.spyOn(storage, 'write')
    const known = (record as unknown as State).route.entities.entities.stops
    const arrived = { ...known, 120: { id: 120, actualArrival: 'now' } }
    next.changed(withStops(arrived))
    await next.flush()
    const written = [...(write.mock.lastCall?.[0].keys() ?? [])].filter(key => key.includes('stops'))
    expect(written).toEqual(['state/route/entities/entities/stops#1'])
    expect((await read()).route).toEqual(withStops(arrived).route)

    next.changed(withStops({ 1: { id: 1 } }))
    await next.flush()
    expect((await read()).route).toEqual(withStops({ 1: { id: 1 } }).route)
  })

  it('takes the one record of an older app', async () => {
    const old = { schemaVersion: 5, queue: { requests: ['a write'] } }
    await storage.write(new Map([['state', old]]))
    expect(await read()).toEqual(old)
  })

  it('reads around a part that is broken, and replaces it at the next write', async () => {
    const persistence = create(storage)
    persistence.open()
    persistence.changed({ ...state, queue: { normalPriorityRequests: [item(1), item(2)] } })
    await persistence.flush()
    const isBroken = (key: string) => key.endsWith('/000000000001')
    const { readAll, read: readPart } = storage
    storage.readAll = async prefix => {
      if ((await storage.keys(prefix)).some(isBroken)) throw new Error('No such file')
      return readAll(prefix)
    }
    storage.read = async key => {
      if (isBroken(key)) throw new Error('No such file')
      return readPart(key)
    }
    const next = create(storage)
    const { record, damage } = await next.read()
    expect(record).toMatchObject({ route: state.route, queue: { normalPriorityRequests: [item(2)] } })
    expect([...damage.keys()]).toEqual(['queue'])
    next.open()
    next.changed({ ...state, queue: { normalPriorityRequests: [item(2)] } })
    await next.flush()
    expect(await storage.keys('state/queue/')).toEqual(['state/queue/normalPriorityRequests/000000000002'])
  })

  it('tries again soon after a failed write, also when something changed meanwhile', async () => {
    const persistence = create(storage)
    persistence.open()
    const { write } = storage
    storage.write = async () => {
      storage.write = write
      persistence.changed({ ...state, notice: 'meanwhile' })
      throw new Error('disk full')
    }
    persistence.changed(state)
    await vi.advanceTimersByTimeAsync(1100)
    expect(await read()).toMatchObject({ route: state.route })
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
    expect(await read()).toMatchObject({ route: state.route })
  })
})
