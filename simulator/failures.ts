/** An answer that says no. */
export interface Failure {
  status: number
  body?: unknown
}

const withClass = (status: number, errorClass: string, message: string): Failure => ({
  status,
  body: { errorMessage: { errorClass, message, exception: { resourceKey: message } } },
})

const withKey = (status: number, key: string): Failure => ({
  status,
  body: { errorMessages: [{ resource: { key } }] },
})

/** The ways in which the server is known to fail, in its own words. 403 is a missing session, 401 a missing right. */
export const FAILURES = {
  'wrong request': { status: 400, body: {} },
  'no permission': { status: 401, body: {} },
  'lost session': { status: 403, body: { error: 'SessionExpired' } },
  'wrong password': { status: 403, body: { error: 'BadCredentialsException' } },
  'expired password': { status: 403, body: { error: 'CredentialsExpiredException' } },
  'unknown call': { status: 404, body: { error: 'Not found' } },
  conflict: withClass(409, 'com.velmora.web.exception.ConflictException', 'Conflict'),
  'unknown record': withClass(412, 'com.velmora.web.exception.EntityNotFoundException', 'EntityNotFound'),
  'unknown module': withKey(412, 'ModuleNotFound'),
  'unknown version': withKey(412, 'MobileVersion.NotFoundException'),
  'changed in the office': { status: 205 },
  'server error': { status: 500, body: {} },
  'server error with a text': withKey(500, 'Route.Locked'),
  'older server, orders without keys': withKey(500, 'System.Uknown_DB_Error'),
  'app version without a checksum': withKey(500, 'apk.checksum.not.present'),
  'server unreachable': { status: 502, body: {} },
} satisfies Record<string, Failure>

export class Refusal extends Error {
  constructor(
    readonly failure: Failure,
    /** For whoever reads the log. */
    message = '',
  ) {
    super(message)
  }
}

export const conflict = (message: string) => new Refusal(FAILURES.conflict, message)
export const unknownRecord = (message: string) => new Refusal(FAILURES['unknown record'], message)

/** A refusal with a text that the app shows on its page. */
export const refusedWithText = (key: string) =>
  new Refusal({ status: 412, body: { errorMessage: { message: key } } }, key)
