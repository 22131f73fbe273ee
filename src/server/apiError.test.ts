import { expect, test } from 'vitest'
import {
  classifyApiError,
  getServerErrorResourceKey,
  isChecksumNotFound,
  isEntityNotFound,
  isMobileVersionNotFound,
} from './apiError'

const text = JSON.stringify
const withClass = (errorClass: string) => ({ errorMessage: { errorClass } })

test.each([
  [
    isMobileVersionNotFound,
    412,
    { errorMessages: [{ resource: { key: 'MobileVersion.NotFoundException' } }] },
    true,
  ],
  [isMobileVersionNotFound, 412, { responseText: text(withClass('a.MobileVersionNotFoundException')) }, true],
  [isMobileVersionNotFound, 412, { responseText: '<html>' }, false],
  [isMobileVersionNotFound, 412, withClass('a.EntityNotFoundException'), false],
  [isMobileVersionNotFound, 412, undefined, false],
  [isEntityNotFound, 412, withClass('a.EntityNotFoundException'), true],
  [isEntityNotFound, 412, withClass('a.OrderClosedException'), false],
  [isChecksumNotFound, 500, { errorMessage: { message: 'apk.checksum.not.present' } }, true],
  [isChecksumNotFound, 500, { errorMessages: [{ resource: { key: 'apk.checksum.not.present' } }] }, true],
  [isChecksumNotFound, 500, {}, false],
])('%o after %i with %j', (isSo, status, body, expected) => {
  expect(isSo(classifyApiError(status, body))).toBe(expected)
})

test.each([
  [{ errorMessage: { exception: { resourceKey: 'A' } }, errorMessages: [{ resource: { key: 'B' } }] }, 'A'],
  [{ errorMessage: {}, errorMessages: [{ resource: { key: 'B' } }] }, 'B'],
  [{ errorMessages: [] }, undefined],
])('the resource key of %j', (data, key) => {
  expect(getServerErrorResourceKey({ data })).toBe(key)
})
