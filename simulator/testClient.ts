import type { Simulator } from './index'
import { PASSWORD } from './seed/people'

export interface Reply {
  status: number
  headers: Headers
  data: unknown
}

/** Talks to the simulator as a browser does: the session's cookie stays here. */
export function createClient({ url }: Simulator) {
  let cookie = ''
  async function send(request: string, body?: unknown): Promise<Reply> {
    const [method, path = ''] = request.split(' ')
    const isForm = body instanceof FormData || body instanceof URLSearchParams
    const response = await fetch(url + path, {
      method,
      headers: { cookie, ...(!isForm && { 'Content-Type': 'application/json; charset=UTF-8' }) },
      body: isForm || body === undefined ? body : JSON.stringify(body),
    })
    cookie = response.headers.get('Set-Cookie')?.split(';')[0] ?? cookie
    const text = await response.text()
    return { status: response.status, headers: response.headers, data: text ? JSON.parse(text) : undefined }
  }
  const logIn = (login = 'lucia', password = PASSWORD) =>
    send('POST /login', new URLSearchParams({ j_username: login, j_password: password }))
  return { send, logIn }
}

export type Client = ReturnType<typeof createClient>
