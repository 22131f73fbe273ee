import arrow, { type ArrowExpression } from '@jsep-plugin/arrow'
import jsep from 'jsep'
import { add, divide, multiply, subtract, toFixed } from './decimal'
import { readOwn } from './record'

// The office writes filters and formulas as expressions, a small part of JavaScript. They can compute a value from
// the inputs that they're given, and do nothing else: only what's written out below is understood.

jsep.plugins.register(arrow)

/** Values by the names under which an expression sees them. Only these functions can be called. */
export type ExpressionInputs = Readonly<Record<string, unknown>>

/** Not ok: it isn't an expression, names something unknown, or takes too long. */
type ExpressionResult = { readonly ok: true; readonly value: unknown } | { readonly ok: false }

const MAX_LENGTH = 10_000
/** Enough to go through all lines of a big route a few times. */
const MAX_STEPS = 1_000_000
const MAX_DECIMALS = 20
/** Working with a text, or with a list of keys, takes longer the longer it is: a step for so many parts. */
const PARTS_PER_STEP = 100

const refuse = (what: string): never => {
  throw new Error(what)
}

interface Scope {
  readonly names: ExpressionInputs
  readonly outer?: Scope
  readonly budget: { steps: number }
}
type Evaluate = (scope: Scope) => unknown
type Callback = (...values: unknown[]) => unknown

/** A field of the record's own that holds data: nothing inherited, no getter, no function. */
function readField(holder: unknown, key: unknown): unknown {
  if (typeof holder !== 'string' && (typeof holder !== 'object' || holder === null)) return undefined
  if (typeof key !== 'string' && typeof key !== 'number') return undefined
  const value: unknown = Object.getOwnPropertyDescriptor(holder, key)?.value
  return typeof value === 'function' ? undefined : value
}

/** The field under a key, or under a list of keys that leads into nested records. */
export const getProperty = (record: unknown, path: unknown, fallback?: unknown): unknown =>
  (Array.isArray(path) ? path : [path]).reduce(readField, record) ?? fallback

function readName(scope: Scope | undefined, name: string): unknown {
  if (!scope) return refuse(name)
  return Object.hasOwn(scope.names, name) ? scope.names[name] : readName(scope.outer, name)
}

const toNumber = (value: unknown): number => (typeof value === 'object' && value ? Number.NaN : Number(value))

const toText = (value: unknown): string =>
  typeof value === 'object' && value ? refuse('a record as text') : String(value ?? '')

/** What isn't a number is no value. */
const arithmetic =
  (compute: (first: number, second: number) => number) =>
  (first: unknown, second: unknown): number | undefined => {
    const [a, b] = [toNumber(first), toNumber(second)]
    if (!Number.isFinite(a) || !Number.isFinite(b)) return undefined
    const result = compute(a, b)
    return Number.isFinite(result) ? result : undefined
  }

const plus = arithmetic(add)

/** Below 0 when the first comes before the second; not a number when they can't be compared. */
const compare = (first: unknown, second: unknown): number => {
  if (typeof first !== 'string' || typeof second !== 'string') return toNumber(first) - toNumber(second)
  if (first === second) return 0
  return first < second ? -1 : 1
}

const isNothing = (value: unknown) => value === undefined || value === null

const isAlike = (first: unknown, second: unknown): boolean => {
  if (isNothing(first) || isNothing(second)) return isNothing(first) && isNothing(second)
  return typeof first === typeof second ? first === second : toNumber(first) === toNumber(second)
}

const joinOrAdd = (first: unknown, second: unknown) =>
  typeof first === 'string' || typeof second === 'string'
    ? toText(first) + toText(second)
    : plus(first, second)

const BINARY: { readonly [operator: string]: (first: unknown, second: unknown) => unknown } = {
  '+': joinOrAdd,
  '-': arithmetic(subtract),
  '*': arithmetic(multiply),
  '/': arithmetic((first, second) => (second === 0 ? Number.NaN : divide(first, second))),
  '%': arithmetic((first, second) => first % second),
  '===': (first, second) => first === second,
  '!==': (first, second) => first !== second,
  '==': isAlike,
  '!=': (first, second) => !isAlike(first, second),
  '<': (first, second) => compare(first, second) < 0,
  '<=': (first, second) => compare(first, second) <= 0,
  '>': (first, second) => compare(first, second) > 0,
  '>=': (first, second) => compare(first, second) >= 0,
}

const UNARY: { readonly [operator: string]: (value: unknown) => unknown } = {
  '-': value => arithmetic(subtract)(0, value),
  '+': value => plus(0, value),
  '!': value => !value,
}

const LIST_FUNCTIONS: {
  readonly [name: string]: (list: readonly unknown[], callback: Callback, ...initial: unknown[]) => unknown
} = {
  some: (list, callback) => list.some((item, index) => callback(item, index)),
  every: (list, callback) => list.every((item, index) => callback(item, index)),
  filter: (list, callback) => list.filter((item, index) => callback(item, index)),
  find: (list, callback) => list.find((item, index) => callback(item, index)),
  map: (list, callback) => list.map((item, index) => callback(item, index)),
  reduce: (list, callback, ...initial) => {
    const [first, ...rest] = [...initial, ...list]
    return rest.reduce((result, item, index) => callback(result, item, index), first)
  },
}

/** Where a part stands in a list or a text. */
function indexOf(holder: unknown, part: unknown): number | undefined {
  if (Array.isArray(holder)) return holder.indexOf(part)
  if (typeof holder !== 'string') return undefined
  return isNothing(part) ? -1 : holder.indexOf(toText(part))
}

const isFound = (index: number | undefined) => index !== undefined && index >= 0

/** What the holder isn't made for gives no value. */
const VALUE_FUNCTIONS: { readonly [name: string]: (holder: unknown, argument: unknown) => unknown } = {
  indexOf,
  includes: (holder, part) => isFound(indexOf(holder, part)),
  startsWith: (holder, part) => typeof holder === 'string' && indexOf(holder, part) === 0,
  toUpperCase: holder => (typeof holder === 'string' ? holder.toUpperCase() : undefined),
  toFixed: (holder, decimals) =>
    typeof holder === 'number' ? toFixed(holder, Math.min(toNumber(decimals ?? 0), MAX_DECIMALS)) : undefined,
}

const own = <Value>(table: { readonly [name: string]: Value }, name: string): Value =>
  readOwn(table, name) ?? refuse(name)

function compileBinary({ operator, left, right }: jsep.BinaryExpression): Evaluate {
  const [first, second] = [compile(left), compile(right)]
  if (operator === '&&') return scope => first(scope) && second(scope)
  if (operator === '||') return scope => first(scope) || second(scope)
  const compute = own(BINARY, operator)
  return scope => compute(...weigh(scope, first(scope), second(scope)))
}

function compileMember({ object, property, computed }: jsep.MemberExpression): Evaluate {
  const holder = compile(object)
  const key = computed ? compile(property) : () => (property as jsep.Identifier).name
  return scope => readField(holder(scope), key(scope))
}

const compileFunctionName =
  ({ name }: jsep.Identifier) =>
  (scope: Scope): Callback => {
    const value = readName(scope, name)
    return typeof value === 'function' ? (...values) => value(...values) : refuse(name)
  }

/** What a list function does with each item: an arrow function, or one of the given functions by name. */
function compileCallback(node: jsep.Expression | undefined): (scope: Scope) => Callback {
  if (node?.type === 'Identifier') {
    const named = compileFunctionName(node as jsep.Identifier)
    return scope => {
      const callback = named(scope)
      return item => {
        spend(scope, 1)
        return callback(item)
      }
    }
  }
  if (node?.type !== 'ArrowFunctionExpression') return refuse('no function')
  const { params, body } = node as ArrowExpression
  const names = (params ?? []).map(param =>
    param.type === 'Identifier' ? (param as jsep.Identifier).name : refuse(param.type),
  )
  const evaluateBody = compile(body)
  return scope =>
    (...values) =>
      evaluateBody({
        names: Object.fromEntries(names.map((name, index) => [name, values[index]])),
        outer: scope,
        budget: scope.budget,
      })
}

function compileCall({ callee, arguments: args }: jsep.CallExpression): Evaluate {
  if (callee.type === 'Identifier') {
    const named = compileFunctionName(callee as jsep.Identifier)
    const values = args.map(compile)
    return scope => named(scope)(...weigh(scope, ...values.map(value => value(scope))))
  }
  const { object, property, computed } = callee as jsep.MemberExpression
  if (callee.type !== 'MemberExpression' || computed) return refuse('a call of something without a name')
  const { name } = property as jsep.Identifier
  const holder = compile(object)
  if (Object.hasOwn(VALUE_FUNCTIONS, name)) {
    const valueFunction = own(VALUE_FUNCTIONS, name)
    const argument = args[0] ? compile(args[0]) : () => undefined
    return scope => valueFunction(...weigh(scope, holder(scope), argument(scope)))
  }
  const listFunction = own(LIST_FUNCTIONS, name)
  const callback = compileCallback(args[0])
  const initial = args.slice(1, 2).map(compile)
  return scope => {
    const items = holder(scope)
    if (!Array.isArray(items)) return undefined
    return listFunction(items, callback(scope), ...initial.map(value => value(scope)))
  }
}

function compileNode(node: jsep.CoreExpression): Evaluate {
  switch (node.type) {
    case 'Literal':
      return () => node.value
    case 'Identifier':
      if (node.name === 'undefined') return () => undefined
      return scope => {
        const value = readName(scope, node.name)
        return typeof value === 'function' ? refuse('a function as value') : value
      }
    case 'MemberExpression':
      return compileMember(node)
    case 'CallExpression':
      return compileCall(node)
    case 'BinaryExpression':
      return compileBinary(node)
    case 'UnaryExpression': {
      const compute = own(UNARY, node.operator)
      const argument = compile(node.argument)
      return scope => compute(...weigh(scope, argument(scope)))
    }
    case 'ConditionalExpression': {
      const [test, consequent, alternate] = [
        compile(node.test),
        compile(node.consequent),
        compile(node.alternate),
      ]
      return scope => (test(scope) ? consequent(scope) : alternate(scope))
    }
    case 'ArrayExpression': {
      const elements = node.elements.map(element => (element ? compile(element) : refuse('a hole')))
      return scope => elements.map(element => element(scope))
    }
    default:
      return refuse(node.type)
  }
}

function spend({ budget }: Scope, steps: number): void {
  budget.steps -= steps
  if (budget.steps < 0) refuse('too many steps')
}

/** Has the work with the values paid for before it's done. */
function weigh<Values extends readonly unknown[]>(scope: Scope, ...values: Values): Values {
  for (const value of values) {
    if (typeof value === 'string' || Array.isArray(value)) spend(scope, value.length / PARTS_PER_STEP)
  }
  return values
}

function compile(node: jsep.Expression): Evaluate {
  const evaluateNode = compileNode(node as jsep.CoreExpression)
  return scope => {
    spend(scope, 1)
    return evaluateNode(scope)
  }
}

const parse = (text: string): jsep.Expression => (text.length > MAX_LENGTH ? refuse('too long') : jsep(text))

/** Each text is read once: a filter is asked for every order of the route. */
const compiled = new Map<string, Evaluate | undefined>()

function read(text: string): Evaluate | undefined {
  if (!compiled.has(text)) {
    compiled.set(text, undefined)
    compiled.set(text, compile(parse(text)))
  }
  return compiled.get(text)
}

export function evaluate(text: string, inputs: ExpressionInputs): ExpressionResult {
  const budget = { steps: MAX_STEPS }
  try {
    const value = read(text)?.({ names: inputs, budget })
    return compiled.get(text) ? { ok: true, value } : { ok: false }
  } catch {
    // Whatever went wrong, also an expression too deep for the stack: there's no value.
    if (budget.steps < 0) compiled.set(text, undefined)
    return { ok: false }
  }
}

/** The names that a part of an expression takes from outside. */
function getNames(node: unknown): readonly string[] {
  if (typeof node !== 'object' || node === null) return []
  if (Array.isArray(node)) return node.flatMap(getNames)
  const { type, name, object, property, computed, params, body } = node as jsep.Expression
  if (type === 'Identifier') return [String(name)]
  if (type === 'MemberExpression') return getNames(computed ? [object, property] : object)
  if (type !== 'ArrowFunctionExpression') return getNames(Object.values(node))
  const own = getNames(params)
  return getNames(body).filter(each => !own.includes(each))
}

/** Why a text can't be evaluated with such inputs, whatever their values; nothing when it can. */
export function findFault(text: string, inputs: ExpressionInputs): string | undefined {
  try {
    const expression = parse(text)
    compile(expression)
    return getNames(expression).find(name => name !== 'undefined' && !Object.hasOwn(inputs, name))
  } catch (error) {
    return error instanceof Error ? error.message : String(error)
  }
}
