import { isRecord } from '../../util/record'

const SECRET_KEYS: ReadonlySet<string> = new Set([
  'password',
  'currentPassword',
  'newPassword',
  'confirmNewPassword',
  'sha256Password',
  // Codes of supervisors.
  'token',
  'tokenValue',
  // Whoever has it can send the phone messages.
  'pushKey',
])

/** How many values are looked at before something counts as too big to be worth keeping. */
const MOST_VALUES = 5000

/** Tells whether a password, or its digest, lies anywhere in a value. What is too big to tell counts as one. */
export function mayCarrySecret(value: unknown): boolean {
  const open = [value]
  for (let seen = 0; open.length > 0; seen++) {
    if (seen > MOST_VALUES) return true
    const next = open.pop()
    if (Array.isArray(next)) open.push(...next.slice(0, MOST_VALUES + 1))
    else if (isRecord(next)) {
      for (const [key, inner] of Object.entries(next)) {
        if (SECRET_KEYS.has(key) && inner) return true
        open.push(inner)
      }
    }
  }
  return false
}

export const isSecretKey = (key: string): boolean => SECRET_KEYS.has(key)
