import { describe, expect, it } from 'vitest'
import { decodePushMessage, getNamedIds, type PushMessage, takeNew, takeNext } from './pushes'

const numbered = (...sequences: readonly (number | undefined)[]): PushMessage[] =>
  sequences.map((sequence, index) => ({ id: sequence ?? 100 + index, sequence }))

describe('after notification 4', () => {
  it.each<[string, PushMessage[], number[], number[]]>([
    ['the next ones are taken in order', numbered(6, 5), [5, 6], [5, 6]],
    ['up to a gap', numbered(5, 6, 8), [5, 6, 8], [5, 6]],
    ['none after a gap', numbered(7, 8), [7, 8], []],
    ['known ones are passed over', numbered(3, 4), [], []],
    ['doubled ones count once', numbered(5, 5, 6), [5, 6], [5, 6]],
    ['one without a number waits for the server', numbered(undefined, 5), [100, 5], [5]],
  ])('%s', (_, pushes, isNew, isNext) => {
    const news = takeNew(pushes, 4)
    expect(news.map(({ id }) => id)).toEqual(isNew)
    expect(takeNext(news, 4).map(({ id }) => id)).toEqual(isNext)
  })
})

it.each<[string, unknown, PushMessage]>([
  ['text', btoa('{"id":7,"type":"STOP"}'), { id: 7, type: 'STOP' }],
  ['text behind a length', btoa('\u0000\u0012{"id":7}'), { id: 7 }],
  ['no record', btoa('7'), {}],
  ['no base64', '{"id":7}', {}],
  ['nothing', undefined, {}],
])('reads a push that holds %s', (_, message, expected) => {
  expect(decodePushMessage(message)).toEqual(expected)
})

it.each([
  ['{"body":{"id":5}}', ['5']],
  ['{"body":{"id":[5,6]}}', ['5', '6']],
  ['{"id":"7"}', ['7']],
  ['{"body":{}}', []],
  ['STOP 5', []],
  [undefined, []],
])('%s names %j', (content, ids) => {
  expect(getNamedIds({ content })).toEqual(ids)
})
