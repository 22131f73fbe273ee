import type { Action } from '../store/action'

/** Work that can be done in another thread: plain data in, plain data out. On the way it may send actions. */
type WorkerJob<Args = never, Data = unknown> = (
  args: Args,
  send: (action: Action) => void,
) => Data | Promise<Data>
type WorkerJobs = Readonly<Record<string, WorkerJob>>

/** Has a job done, here or in another thread, and fails when the job fails. */
export type RunJob<Jobs extends WorkerJobs = WorkerJobs> = <Name extends keyof Jobs & string>(
  name: Name,
  args: Parameters<Jobs[Name]>[0],
  send: (action: Action) => void,
) => Promise<Awaited<ReturnType<Jobs[Name]>>>

/** The thread's first word: its script is there, and waits for jobs. */
const READY = 0

interface Order {
  readonly id: number
  readonly name: string
  readonly args: unknown
}
interface Report {
  readonly id: number
  readonly action?: Action
  readonly data?: unknown
  readonly error?: string
}

/** Does the jobs in the page's own thread. */
export const runHere =
  <Jobs extends WorkerJobs>(jobs: Jobs): RunJob<Jobs> =>
  async (name, args, send) =>
    (await jobs[name]?.(args as never, send)) as never

/**
 * Starts a worker that serves the jobs, and tells how to have one done there. There's no way when it can't start, when
 * its script is missing, or once an error has ended it.
 */
export function startThread<Jobs extends WorkerJobs>(
  createWorker: () => Worker,
): () => Promise<RunJob<Jobs> | undefined> {
  let hasEnded = false
  const starting = start()
  return async () => {
    const run = await starting
    return hasEnded ? undefined : run
  }

  async function start() {
    try {
      const worker = createWorker()
      await new Promise((resolve, reject) => {
        worker.addEventListener('message', resolve, { once: true })
        worker.addEventListener('error', reject, { once: true })
      })
      worker.addEventListener('error', () => {
        hasEnded = true
      })
      return runInThread<Jobs>(worker)
    } catch {
      return undefined
    }
  }
}

/** Several jobs may be under way at once. They all fail when the thread does. */
function runInThread<Jobs extends WorkerJobs>(worker: Worker): RunJob<Jobs> {
  const waiting = new Map<number, (report: Report) => void>()
  let lastId = READY
  worker.addEventListener('message', ({ data }: MessageEvent<Report>) => waiting.get(data.id)?.(data))
  worker.addEventListener('error', ({ message: error = '' }) => {
    for (const [id, answer] of waiting) answer({ id, error })
  })
  return (name, args, send) =>
    new Promise((resolve, reject) => {
      lastId += 1
      const id = lastId
      waiting.set(id, ({ action, data, error }) => {
        if (action) return send(action)
        waiting.delete(id)
        if (error === undefined) resolve(data as never)
        else reject(new Error(error))
      })
      worker.postMessage({ id, name, args } satisfies Order)
    })
}

interface Thread {
  postMessage(report: Report): void
  addEventListener(type: 'message', listener: (event: MessageEvent<Order>) => void): void
}

/** The worker's end. */
export function serveJobs(thread: Thread, jobs: WorkerJobs): void {
  thread.addEventListener('message', async ({ data: { id, name, args } }) => {
    try {
      const data = await runHere(jobs)(name, args as never, action => thread.postMessage({ id, action }))
      thread.postMessage({ id, data })
    } catch (error) {
      thread.postMessage({ id, error: error instanceof Error ? error.message : String(error) })
    }
  })
  thread.postMessage({ id: READY })
}
