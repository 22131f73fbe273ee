import type { HonoRequest } from 'hono'
import { FAILURES, Refusal } from './failures'
import type { StoredFile } from './records'

async function toFile(part: File): Promise<StoredFile> {
  const content = Buffer.from(await part.arrayBuffer()).toString('base64')
  return { name: part.name, type: part.type, content: `data:${part.type};base64,${content}` }
}

export function parse(text: string): unknown {
  try {
    return text === '' ? {} : JSON.parse(text)
  } catch {
    throw new Refusal(FAILURES['wrong request'], `Not JSON: ${text}`)
  }
}

/** Parts of JSON are read, all others are files. */
async function readParts(request: HonoRequest) {
  const parts = Object.entries(await request.parseBody()).map(async ([name, part]) => {
    if (typeof part === 'string') return [name, parse(part)]
    if (Array.isArray(part)) return [name, part]
    return [name, part.type.startsWith('application/json') ? parse(await part.text()) : await toFile(part)]
  })
  return Object.fromEntries(await Promise.all(parts))
}

/** What a request brings, as one JSON value. */
export async function readBody(request: HonoRequest): Promise<unknown> {
  const type = request.header('Content-Type') ?? ''
  if (type.startsWith('multipart/')) return readParts(request)
  const text = await request.text()
  return type.startsWith('application/x-www-form-urlencoded')
    ? Object.fromEntries(new URLSearchParams(text))
    : parse(text)
}

/** For the log, which others may look at. */
export const withoutPasswords = (body: unknown): unknown =>
  typeof body === 'object' && body !== null && !Array.isArray(body)
    ? Object.fromEntries(
        Object.entries(body).map(([field, value]) => [field, /password/i.test(field) ? '•••' : value]),
      )
    : body
