import { expect, test } from 'vitest'
import { isSameServer, toServerAddress } from './serverAddress'

test.each([
  ['', 'https://'],
  ['https://', 'https://'],
  [' North.velmora.example/ ', 'https://north.velmora.example'],
  ['HTTPS://North.Velmora.example', 'https://north.velmora.example'],
  ['https://https://north.velmora.example/', 'https://north.velmora.example'],
  ['https://http://LOCALHOST:8080/Rest//', 'http://localhost:8080/Rest'],
])('the address typed as "%s"', (typed, address) => {
  expect(toServerAddress(typed)).toBe(address)
})

test('capitals count in a path only', () => {
  expect(isSameServer('https://North.velmora.example/a/', 'https://north.velmora.example/a')).toBe(true)
  expect(isSameServer('https://north.velmora.example/a', 'https://north.velmora.example/A')).toBe(false)
})
