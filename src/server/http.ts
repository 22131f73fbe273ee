import { unlessTest } from '../util/timings'
import { type ApiError, classifyApiError } from './apiError'

/** What came of a call: the data, which may be nothing, or why there are none. It can cross to another thread. */
export type Answer<Data = unknown> = { readonly data: Data } | { readonly error: ApiError }

export const isFailed = (answer: Answer): answer is { readonly error: ApiError } => 'error' in answer

/** A header without a value isn't sent. */
export type HttpHeaders = Readonly<Record<string, string | undefined>>

interface RetryPolicy {
  /** How often a failed request may be sent again. */
  readonly retries: number
  readonly retryIntervalMs: number
  /** The caller comes back by itself once there is a network. */
  readonly onlyAfterAnswers?: boolean
}

export const RETRY_INTERVAL_MS = unlessTest(1000, 20)
const DEFAULT_RETRY_POLICY: RetryPolicy = { retries: 2, retryIntervalMs: RETRY_INTERVAL_MS }
export const QUEUE_RETRY_POLICY: RetryPolicy = {
  retries: 5,
  retryIntervalMs: 60_000,
  onlyAfterAnswers: true,
}

export interface HttpRequest {
  readonly method: 'GET' | 'POST' | 'PATCH' | 'DELETE'
  readonly url: string
  readonly headers?: HttpHeaders
  /** Forms go as they are, all else as JSON. */
  readonly body?: unknown
  /** The session's cookie is neither sent nor replaced. */
  readonly withoutSession?: boolean
  readonly retryPolicy?: RetryPolicy
  /** Any answer will do, a web page too. */
  readonly acceptsPages?: boolean
}

const DEFAULT_HEADERS: HttpHeaders = {
  Accept: 'application/json',
  'Content-Type': 'application/json; charset=UTF-8',
}
const FORM_HEADERS: HttpHeaders = { 'Content-Type': 'application/x-www-form-urlencoded; charset=UTF-8' }

/** The consumer goes before everything else in the query. */
export function addConsumer(url: string, consumer: string): string {
  const [address = '', query] = url.split(/\?(.*)/s)
  return `${address}?consumer=${encodeURIComponent(consumer.toUpperCase())}${query ? `&${query}` : ''}`
}

/** Sends a request, again if need be and as long as nobody aborts it. */
export async function sendRequest(
  fetch: typeof globalThis.fetch,
  request: HttpRequest,
  signal: AbortSignal,
): Promise<Answer> {
  const { retries, retryIntervalMs, onlyAfterAnswers } = request.retryPolicy ?? DEFAULT_RETRY_POLICY
  const mayRepeat = (error: ApiError) =>
    isWorthRepeating(request, error) && !(onlyAfterAnswers && error.status === undefined)
  for (let repetition = 0; ; repetition++) {
    const answer = await exchange(fetch, request, signal)
    const isLast = !isFailed(answer) || repetition === retries || !mayRepeat(answer.error)
    if (isLast || !(await pause(retryIntervalMs, signal))) return answer
  }
}

/** Answers after which the same question would only get the same answer. */
const FINAL = [205, 400, 401, 403, 409, 412, 500]

/** What the server may already have done isn't asked for twice. */
const isWorthRepeating = ({ method, url }: HttpRequest, { status = 0 }: ApiError): boolean =>
  !FINAL.includes(status) && method !== 'DELETE' && (method !== 'POST' || url.includes('/restrictions?'))

async function exchange(
  fetch: typeof globalThis.fetch,
  { method, url, headers, body, withoutSession, acceptsPages }: HttpRequest,
  signal: AbortSignal,
): Promise<Answer> {
  let response: Response
  let text: string
  try {
    response = await fetch(url, {
      method,
      headers: headersFor(body, headers),
      body: isForm(body) || body === undefined ? body : JSON.stringify(body),
      credentials: withoutSession ? 'omit' : 'include',
      signal,
    })
    text = await response.text()
  } catch (reason) {
    return notReached(signal.aborted ? 'No answer in time' : String(reason))
  }
  const { status, ok } = response
  if (!ok || status === 205) return { error: classifyApiError(status, parse(text)) }
  // A hotspot that wants a login answers every request with a page of its own.
  return text.trimStart().startsWith('<') && !acceptsPages
    ? notReached('The answer is a web page')
    : { data: parse(text) }
}

const notReached = (message: string): Answer => ({ error: { message, connectivityError: true } })

const isForm = (body: unknown): body is FormData | URLSearchParams =>
  body instanceof FormData || body instanceof URLSearchParams

function headersFor(body: unknown, headers?: HttpHeaders): [string, string][] {
  // `fetch` itself names the type of a form in several parts, and where its parts end.
  const all =
    body instanceof FormData
      ? headers
      : { ...DEFAULT_HEADERS, ...headers, ...(body instanceof URLSearchParams && FORM_HEADERS) }
  return Object.entries(all ?? {}).flatMap(([name, value]) => (value === undefined ? [] : [[name, value]]))
}

/** Most answers to writes are empty. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text || undefined
  }
}

/** Tells whether to go on. */
const pause = (ms: number, signal: AbortSignal) =>
  new Promise<boolean>(resolve => {
    if (signal.aborted) return resolve(false)
    const timer = setTimeout(resolve, ms, true)
    signal.addEventListener('abort', () => {
      clearTimeout(timer)
      resolve(false)
    })
  })
