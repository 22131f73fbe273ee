import { expect, test } from 'vitest'
import { classifyApiError, getServerErrorResourceKey } from './apiError'

test.each([
  [205, undefined, { resetContentCode: true, shouldNotRetry: true }],
  [400, {}, { badRequest: true, shouldNotRetry: true }],
  [401, {}, { permissionError: true, shouldNotRetry: true }],
  [403, {}, { authenticationError: true, shouldNotRetry: true }],
  [404, {}, {}],
  [409, {}, { conflictError: true, shouldNotRetry: true }],
  [412, {}, { preconditionFailed: true, shouldNotRetry: true }],
  [
    412,
    { errorMessage: { errorClass: 'com.velmora.web.exception.EntityNotFoundException' } },
    { preconditionFailed: true, shouldNotRetry: true, entityNotFoundError: true },
  ],
  [
    412,
    { errorMessages: [{ resource: { key: 'MobileVersion.NotFoundException' } }] },
    { preconditionFailed: true, shouldNotRetry: true, mobileVersionNotFoundError: true },
  ],
  [
    412,
    {
      responseText:
        '{"errorMessage":{"errorClass":"com.velmora.web.exception.MobileVersionNotFoundException"}}',
    },
    { preconditionFailed: true, shouldNotRetry: true, mobileVersionNotFoundError: true },
  ],
  [412, { responseText: '<html>' }, { preconditionFailed: true, shouldNotRetry: true }],
  [
    500,
    { errorMessage: { message: 'apk.checksum.not.present' } },
    { internalServerError: true, shouldNotRetry: true, checksumNotFoundError: true },
  ],
  [
    500,
    { errorMessages: [{ resource: { key: 'apk.checksum.not.present' } }] },
    { internalServerError: true, shouldNotRetry: true, checksumNotFoundError: true },
  ],
  [502, 'Bad gateway', { connectivityError: true }],
])('status %i with %j', (status, body, flags) => {
  const { data, ...error } = classifyApiError(status, body)
  expect(error).toEqual({ status, ...flags })
  expect(data).toEqual(typeof body === 'object' ? body : undefined)
})

test.each([
  [{ errorMessage: { exception: { resourceKey: 'A' } }, errorMessages: [{ resource: { key: 'B' } }] }, 'A'],
  [{ errorMessage: {}, errorMessages: [{ resource: { key: 'B' } }] }, 'B'],
  [{ errorMessages: [] }, undefined],
])('the resource key of %j', (data, key) => {
  expect(getServerErrorResourceKey({ data })).toBe(key)
})
