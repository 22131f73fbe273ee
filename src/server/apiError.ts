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
  /** The server wasn't reached: no answer, or a gateway's. */
  readonly connectivityError?: true
  /** No driver has the login's name. */
  readonly notDriver?: true
}

export function classifyApiError(status: number, body: unknown): ApiError {
  const data: ServerErrorBody | undefined = isRecord(body) ? body : undefined
  return { status, ...(data && { data }), ...(status === 502 && { connectivityError: true }) }
}

/**
 * What a failure says of sending the same call once more: it may well succeed (`again`), nobody knows whether the call
 * or the server is ill (`unclear`), the server's records have changed meanwhile (`changed`), or it never will
 * (`refused`).
 */
export type Prospect = 'again' | 'unclear' | 'changed' | 'refused'

const PROSPECTS: { readonly [status: number]: Prospect } = {
  205: 'changed',
  400: 'refused',
  401: 'refused',
  403: 'again',
  408: 'again',
  409: 'changed',
  412: 'refused',
  429: 'again',
  502: 'again',
  503: 'again',
  504: 'again',
}

export function prospectOf({ status, connectivityError }: ApiError): Prospect {
  if (connectivityError) return 'again'
  // Without an answer or a lost connection the call has failed by itself.
  return status === undefined ? 'refused' : (PROSPECTS[status] ?? 'unclear')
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

/** There is no version of the app for the phone. The server says so by its exception, or by the key of its text. */
export const isMobileVersionNotFound = ({ status, data }: ApiError): boolean =>
  status === 412 && /MobileVersionNotFoundException|MobileVersion\.NotFoundException/.test(errorClassOf(data))

/** What was asked for is gone, or never was there. */
export const isEntityNotFound = ({ status, data }: ApiError): boolean =>
  status === 404 || /EntityNotFound/.test(errorClassOf(data))

export const isChecksumNotFound = ({ status, data }: ApiError): boolean =>
  status === 500 && messageOf(data) === 'apk.checksum.not.present'

/** The translation key of the server's own words for a failure. */
export const getServerErrorResourceKey = (error?: ApiError): string | undefined =>
  error?.data?.errorMessage?.exception?.resourceKey ?? firstKeyOf(error?.data)

const hasStatus = (status: number) => (error?: Failure) => error?.status === status

/** The server understood the question, and its answer is no: not a lost session, nor a server that is ill or busy. */
export const isRefusal = ({ status = 0 }: Failure): boolean =>
  status >= 400 && status < 500 && ![401, 403, 408, 429].includes(status)

export const isAuthenticationError = hasStatus(403)
export const isPermissionError = hasStatus(401)
export const isPreconditionFailed = hasStatus(412)
/** The server has judged nothing: it was out of reach, busy or ill. */
export const isUndecided = (error: ApiError): boolean =>
  !isAuthenticationError(error) && ['again', 'unclear'].includes(prospectOf(error))
export const isConflictError = hasStatus(409)
export const isResetContentCode = hasStatus(205)
