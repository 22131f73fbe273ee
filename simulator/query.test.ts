import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Simulator, startSimulator } from './index'
import { project } from './query'
import { type Client, createClient } from './testClient'

let simulator: Simulator
let client: Client
beforeAll(async () => {
  simulator = await startSimulator({ isTerse: true })
  client = createClient(simulator)
  await client.logIn()
  simulator.data.lookups.Dog = [
    {
      id: 1,
      name: 'Rex',
      age: 9,
      born: '2015-03-01T00:00:00.000Z',
      owner: { id: 5, name: 'Ann', city: { id: 7, name: 'Minas' } },
      toys: [
        { id: 11, name: 'ball' },
        { id: 12, name: 'bone' },
      ],
    },
    { id: 2, name: 'Luna', age: 10, born: '2014-01-01T00:00:00.000Z', toys: [], canceled: true },
    { id: 3, name: 'Rexona', age: 2, owner: { id: 6, name: 'Bob' }, toys: [{ id: 13, name: 'ball' }] },
  ]
})
afterAll(() => simulator.close())

const ask = async (body: unknown, criteria?: object) => {
  const query = criteria
    ? `?consumer=MERCHANDISER&criteria=${encodeURIComponent(JSON.stringify(criteria))}`
    : ''
  return (await client.send(`POST /Dog/restrictions${query}`, body)).data
}
const and = (...conditions: readonly object[]) => ({ criteriaChain: [{ and: conditions }] })

test.each<[string, object, number[]]>([
  ['no body', {}, [1, 2, 3]],
  ['an empty group', and(), [1, 2, 3]],
  ['an empty choice', { criteriaChain: [{ or: [] }] }, [1, 2, 3]],
  ['a text', and({ attr: 'name', eq: 'Rex' }), [1]],
  ['a part of a text', and({ attr: 'name', eq: 'REX', matchMode: 'ANYWHERE' }), [1, 3]],
  ['a condition without a value', and({ attr: 'name', matchMode: 'ANYWHERE' }), [1, 2, 3]],
  ['a number', and({ attr: 'age', gt: 8 }), [1, 2]],
  ['a date', and({ attr: 'born', gt: '2014-06-01T00:00:00.000Z' }), [1]],
  ['some ids', and({ attr: 'id', in: [2, 3, 4] }), [2, 3]],
  ['all but one', and({ attr: 'id', neq: 2 }), [1, 3]],
  ['what is empty', and({ attr: 'owner.id', isNull: true }), [2]],
  ['what is set', and({ attr: 'owner.id', isNull: false }), [1, 3]],
  ['any element of a list', and({ attr: 'toys.name', eq: 'bone' }), [1]],
  ['a record further away', and({ attr: 'owner.city.name', eq: 'Minas' }), [1]],
  ['two conditions', and({ attr: 'toys.name', eq: 'ball' }, { attr: 'age', gt: 5 }), [1]],
  [
    'a choice among conditions',
    and({
      or: [
        { attr: 'id', eq: 2 },
        { attr: 'owner.name', eq: 'Bob' },
      ],
    }),
    [2, 3],
  ],
  ['a sequence', { sort: [{ attr: 'age', type: 'DESC' }] }, [2, 1, 3]],
])('finds by %s', async (_, body, ids) => {
  expect(await ask(body, { filters: ['id'] })).toMatchObject(ids.map(id => ({ id })))
})

test.each<[string, object | undefined, unknown]>([
  ['its plain fields', undefined, { id: 1, name: 'Rex', age: 9, born: '2015-03-01T00:00:00.000Z' }],
  ['the asked fields', { filters: ['id', 'owner.name'] }, { id: 1, owner: { name: 'Ann' } }],
  ['plain fields of another record', { filters: ['owner.*'] }, { owner: { id: 5, name: 'Ann' } }],
  ['fields of all elements', { filters: ['toys.id'] }, { toys: [{ id: 11 }, { id: 12 }] }],
  [
    'nothing for what is empty',
    { filters: ['id', 'canceled', 'owner.city.key'] },
    { id: 1, owner: { city: {} } },
  ],
])('gives of a record %s', async (_, criteria, expected) => {
  expect(await ask(and({ attr: 'id', eq: 1 }), criteria)).toEqual([expected])
})

test('another server says what is empty, and more than was asked', () => {
  const luna = { id: 2, name: 'Luna', toys: [{ id: 11 }], canceled: true }
  expect(project(luna, ['id', 'owner.name'], false)).toEqual({ id: 2, owner: null, toys: [], canceled: true })
})

test('gives one page', async () => {
  expect(await ask({}, { filters: ['id'], firstResult: 1, maxResults: 1 })).toMatchObject([{ id: 2 }])
})

test('an entity that nobody knows is an error', async () => {
  expect((await client.send('POST /Cat/restrictions', {})).status).toBe(404)
})
