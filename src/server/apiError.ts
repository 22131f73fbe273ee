import type { Failure } from '../store/requestActionSet'
import { isRecord } from '../util/record'

/** What the server may say in the body of a refusal: in one of three forms, or as the login does. */
interface ServerErrorBody {
  readonly errorMessage?: {
    /** The server's exception. */
    readonly errorClass?: string
    readonly message?: string
    readonly exception?: { readonly resourceKey?: string }
  }
  readonly errorMessages?: readonly { readonly resource?: { readonly key?: string } }[]
  /** JSON text that holds an `errorMessage`. */
  readonly responseText?: string
  readonly error?: string
  readonly resourceKey?: string
}

/** Why a server call failed. Without a status there was no answer, or the call failed by itself. */
export interface ApiError extends Failure {
  readonly data?: ServerErrorBody
  readonly authenticationError?: true
  readonly permissionError?: true
  readonly preconditionFailed?: true
  readonly entityNotFoundError?: true
  readonly mobileVersionNotFoundError?: true
  readonly conflictError?: true
  readonly resetContentCode?: true
  readonly badRequest?: true
  readonly internalServerError?: true
  readonly checksumNotFoundError?: true
  /** The server wasn't reached: no answer, or a gateway's. */
  readonly connectivityError?: true
  /** The same call would fail again. */
  readonly shouldNotRetry?: true
  /** No driver has the login's name. */
  readonly notDriver?: true
}

const FLAGS: { readonly [status: number]: keyof ApiError } = {
  205: 'resetContentCode',
  400: 'badRequest',
  401: 'permissionError',
  403: 'authenticationError',
  409: 'conflictError',
  412: 'preconditionFailed',
  500: 'internalServerError',
}

export function classifyApiError(status: number, body: unknown): ApiError {
  const data: ServerErrorBody | undefined = isRecord(body) ? body : undefined
  const flag = FLAGS[status]
  return {
    status,
    ...(data && { data }),
    ...(flag && { [flag]: true, shouldNotRetry: true }),
    ...(status === 502 && { connectivityError: true }),
    ...(status === 412 && preconditionFlags(errorClassOf(data))),
    ...(status === 500 && messageOf(data) === 'apk.checksum.not.present' && { checksumNotFoundError: true }),
  }
}

const firstKeyOf = (data?: ServerErrorBody) => data?.errorMessages?.[0]?.resource?.key

const messageOf = (data?: ServerErrorBody) => data?.errorMessage?.message || firstKeyOf(data)

function errorClassOf(data: ServerErrorBody | undefined): string {
  if (data?.errorMessage) return data.errorMessage.errorClass ?? ''
  if (data?.errorMessages) return firstKeyOf(data) ?? ''
  try {
    return JSON.parse(data?.responseText ?? '').errorMessage.errorClass ?? ''
  } catch {
    return ''
  }
}

const preconditionFlags = (errorClass: string): Partial<ApiError> => ({
  ...(errorClass.includes('EntityNotFound') && { entityNotFoundError: true }),
  // The exception's name, and the key of its text.
  ...(/MobileVersionNotFoundException|MobileVersion\.NotFoundException/.test(errorClass) && {
    mobileVersionNotFoundError: true,
  }),
})

/** The translation key of the server's own words for a failure. */
export const getServerErrorResourceKey = (error?: ApiError): string | undefined =>
  error?.data?.errorMessage?.exception?.resourceKey ?? firstKeyOf(error?.data)

const hasStatus = (status: number) => (error?: Failure) => error?.status === status

/** The server understood the question, and its answer is no: not a lost session, nor a server that is ill or busy. */
export const isRefusal = ({ status = 0 }: Failure): boolean =>
  status >= 400 && status < 500 && ![401, 403, 408, 429].includes(status)

export const isAuthenticationError = hasStatus(403)
export const isPreconditionFailed = hasStatus(412)
export const isConflictError = hasStatus(409)
export const isResetContentCode = hasStatus(205)
