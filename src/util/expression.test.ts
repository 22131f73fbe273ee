import { describe, expect, test } from 'vitest'
import { evaluate, getProperty } from './expression'

const item = (planned: number, actual: number) => ({ plannedSize1: planned, actualSize1: actual })

const inputs = {
  getProperty,
  isCancelled: (line: unknown) => getProperty(line, 'actualSize1') === 0,
  order: { number: 'N-7', orderClass: { key: 'BACK', pickup: true }, total: '12.50' },
  items: [item(10, 10), item(4, 0)],
  skusPrices: { '00.7A': { price: 0.1 } },
  sku: { key: '00.7A' },
  unid: 3,
  word: 'documentReport',
}

describe('an expression computes', () => {
  test.each<[string, unknown]>([
    ["word === 'documentReport'", true],
    ['skusPrices[sku.key].price * unid', 0.3],
    ['0.1 + 0.2 - 0.3 ? "inexact" : "exact"', 'exact'],
    ['+order.total + 2.5', 15],
    ['1 + 2 * 3 - 8 / 4 % 3', 5],
    ['-unid < -2 && !(unid >= 4)', true],
    ["'Invoice ' + order.number + order.missing", 'Invoice N-7'],
    ["getProperty(order, ['orderClass', 'key'], '')", 'BACK'],
    ["getProperty(order, ['orderClass', 'color'], 'none')", 'none'],
    ['items.some(isCancelled) && !items.every(isCancelled)', true],
    ['items.filter(line => line.actualSize1 > 0).length', 1],
    ['items.reduce((sum, line) => sum + line.plannedSize1, 0)', 14],
    ['items.map((line, index) => index)[1]', 1],
    ['items.find(line => items.some(other => other.plannedSize1 < line.plannedSize1)).plannedSize1', 10],
    ['order.lineItems.some(isCancelled) || order.a.b.c || 5', 5],
    ["order.missing == null && unid == '3' && '10' < '9'", true],
    ["['BACK', 'PU'].includes(order.orderClass.key)", true],
    ["['PU'].includes(order.missing) || 'PU'.includes(order.missing)", false],
    ["word.startsWith('document') && !word.startsWith('Report')", true],
    ["order.number.indexOf('7') + [1, 2].indexOf(2)", 3],
    ["order.missing.toUpperCase() || 'n-7'.toUpperCase()", 'N-7'],
    ['(1.005).toFixed(2) + unid.toFixed()', '1.013'],
    ['unid / 0', undefined],
    ['unid * order.missing', undefined],
  ])('%s', (text, value) => {
    expect(evaluate(text, inputs)).toEqual({ ok: true, value })
  })
})

describe('an expression reaches nothing but its inputs', () => {
  test.each([
    'constructor',
    'toString()',
    'globalThis',
    'window.location',
    'this',
    'order.constructor("return 1")()',
    'order["const" + "ructor"]["constructor"]("return 1")()',
    'getProperty(order, ["constructor", "constructor"])("return 1")',
    'isCancelled.constructor("return 1")()',
    'isCancelled.call(order)',
    'getProperty.bind(order)',
    '[isCancelled][0]',
    'items.map(isCancelled => isCancelled(1))',
    'items.map(constructor)',
    'items["map"](isCancelled)',
    'items.push(1)',
    'items.constructor.from(items)',
    'order.number.replace("N", "M")',
    '(x => x(x))(x => x(x))',
    'unid => unid',
    'order.number = 5',
    'new Date()',
    `\`\${order.number}\``,
    'order; unid',
    '(order, unid)',
    'unid ** 99',
    '~unid',
    '"" + order',
    'Thank you for your order',
    'unid +',
    '',
  ])('%s', text => {
    expect(evaluate(text, inputs)).toEqual({ ok: false })
  })

  test.each([
    'order.constructor',
    'order.__proto__',
    'order["__proto__"]',
    'order.hasOwnProperty',
    'getProperty(order, ["__proto__", "constructor"])',
    'items.map(line => line.constructor)[0]',
    'secret.getter',
    'secret.method',
  ])('%s is no value', text => {
    let wasRead = false
    const secret = {
      get getter() {
        wasRead = true
        return 1
      },
      method: () => 1,
    }
    expect(evaluate(text, { ...inputs, secret })).toEqual({ ok: true, value: undefined })
    expect(wasRead).toBe(false)
  })

  const list = Array.from({ length: 1000 }, (_, index) => index)
  const doubled = (start: string, step: string) => `list.reduce(x => ${step}, ${start})`
  test.each([
    ['loops in loops', 'list.map(a => list.map(b => list.map(c => a + b + c)))'],
    ['loops over a given function', 'list.map(a => list.map(b => list.map(isCancelled)))'],
    ['a text that doubles', doubled("'x'", 'x + x')],
    [
      'long texts read as numbers',
      `[${doubled("'1'", 'x.length > 100000 ? x : x + x')}].map(x => list.map(a => list.map(b => +x)))`,
    ],
    ['a text that is too long', `1${' + 1'.repeat(5000)}`],
    ['parentheses', `${'('.repeat(4900)}1${')'.repeat(4900)}`],
    ['brackets', '['.repeat(9000)],
    ['signs', `${'-'.repeat(9000)}1`],
  ])('%s end soon', (_, text) => {
    const start = performance.now()
    const result = evaluate(text, { ...inputs, list })
    expect(performance.now() - start).toBeLessThan(2000)
    if (result.ok) expect([1, -1]).toContain(result.value)
  })

  test('numbers that grow without end are no value', () => {
    expect(evaluate(doubled('3', 'x * x'), { list })).toEqual({ ok: true, value: undefined })
  })
})
