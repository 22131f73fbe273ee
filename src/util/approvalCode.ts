import { hmac } from '@noble/hashes/hmac.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { Secret, TOTP } from 'otpauth/bare'

interface ApprovalCodeGenerator {
  /** How many steps of half an hour the code is away from now (in ms); nothing when it fits none in the window. */
  validate(token: string, window: number, now: number): number | undefined
}

/** Checks the codes that managers give where there's no network. Their side makes them of the same text. */
export function createApprovalCodeGenerator(secretText: string): ApprovalCodeGenerator {
  const generator = new TOTP({
    secret: Secret.fromLatin1(secretText),
    digits: 6,
    period: 1800,
    hmac: (_algorithm, key, message) => hmac(sha1, key, message),
  })
  return {
    validate: (token, window, now) => generator.validate({ token, window, timestamp: now }) ?? undefined,
  }
}
