import { services } from '../calls/services'
import { LOAD } from '../persistence/actions'
import type { CredentialStore } from '../platform/credentials'
import { CHANGE_PASSWORD, LOGIN, LOGOUT, saveSha256Password } from '../session/security/actions'
import { is } from '../store/action'
import { call, send } from '../store/effects'
import { latest, type Routine } from '../store/watch'
import { isRecord } from '../util/record'

/** What is stored of a password: 64 hexadecimal digits. Works in pages that a browser takes for unsafe, too. */
export async function digestOf(password: string): Promise<string> {
  const { sha256 } = await import('@noble/hashes/sha2.js')
  const { bytesToHex, utf8ToBytes } = await import('@noble/hashes/utils.js')
  return bytesToHex(sha256(utf8ToBytes(password)))
}

/** A phone whose safe place fails costs the driver no more than the silent login. */
function* withCredentials(use: (credentials: CredentialStore) => Promise<void>) {
  const { credentials, reports } = yield* services()
  try {
    yield* call(use, credentials)
  } catch (error) {
    reports.reportError({ error })
  }
}

/** For the silent login. */
export const putPassword = (password: string) => withCredentials(credentials => credentials.put(password))

function* keepPassword(password: string) {
  yield* send(saveSha256Password(yield* call(digestOf, password)))
  yield* putPassword(password)
}

const fromBase64 = (text: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(text), character => character.charCodeAt(0)))

/** The last password is kept for the login without the server, and for the silent one after a lost session. */
export const passwordRoutine = [
  // A logout right after the login must find nothing that is still on its way.
  latest([LOGIN.SUCCEEDED, LOGOUT.REQUESTED], event =>
    is(event, LOGIN.SUCCEEDED)
      ? keepPassword(event.payload.args.password)
      : withCredentials(credentials => credentials.remove()),
  ),
  latest(CHANGE_PASSWORD.SUCCEEDED, ({ payload: { args } }) => keepPassword(args.newPassword)),
  latest(LOAD, function* ({ payload: { security } }) {
    // Older apps stored it with the rest.
    const password = isRecord(security) ? security.password : undefined
    if (typeof password !== 'string') return
    yield* withCredentials(async credentials => credentials.put(fromBase64(password)))
  }),
] satisfies Routine
