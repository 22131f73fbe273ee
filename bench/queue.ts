import { isDeepStrictEqual } from 'node:util'
import { startSimulator } from '../simulator'
import { pushItem, pushMultipleItems } from '../src/calls/queue/actions'
import { hasItemInQueue } from '../src/calls/queue/selectors'
import { SEND_LINE_ITEM_LIST } from '../src/route/actions'
import { createDevice, logIn, startDriverApp, until } from '../test/driverApp'

// After a long time without a network: how long a write takes must not depend on how many wait behind it.

const WRITES = 1000
const COMPARED = 200

const simulator = await startSimulator()
const app = await startDriverApp(createDevice())
await logIn(app, simulator)
const id = simulator.data.routes[0]?.stops[0]?.orders[0]?.lineItems[0]?.id

/** Gives back when the server got each write, in ms. */
async function send(count: number): Promise<readonly number[]> {
  const before = simulator.received.length
  const write = (number: number) =>
    pushItem('sendLineItemList', { lineItemList: [{ id, actualSize1: number }] }, SEND_LINE_ITEM_LIST)
  const writes = Array.from({ length: count }, (_, number) => write(number))
  app.send(pushMultipleItems(writes))
  await until(() => !app.read(hasItemInQueue), 60_000)

  const received = simulator.received.slice(before)
  const isInOrder = received.every(({ body }, number) =>
    isDeepStrictEqual(body, { lineItemList: [{ id, actualSize1: number }] }),
  )
  if (received.length !== count || !isInOrder)
    throw new Error('The writes came in another order, or not once')
  return received.map(({ time }) => Date.parse(time))
}

await send(WRITES) // Until the engine has compiled everything, all is slower.
const times = await send(WRITES)
const perWrite = (from: number, to: number) => ((times[to] ?? 0) - (times[from] ?? 0)) / (to - from)
const first = perWrite(0, COMPARED - 1)
const last = perWrite(WRITES - COMPARED, WRITES - 1)
console.log(
  `${WRITES} queued writes: ${first.toFixed(2)} ms each for the first ${COMPARED}, ${last.toFixed(2)} ms for the last; ratio ${(first / last).toFixed(2)}`,
)

app.kill()
await simulator.close()
