import { isRecord } from '../../util/record'
import type { PhoneCallArgs, PhoneCallData, PhoneFunction, PhoneService } from './calls'
import type { Phone, PhoneFailure } from './phone'

type Answer<Data> = Data | Promise<Data> | (undefined extends Data ? void | Promise<void> : never)

/** How a phone does what can be called: each function gives the data back, or throws. */
export type PhoneHandlers = {
  readonly [Service in PhoneService]: {
    readonly [Name in PhoneFunction<Service>]: (
      args: PhoneCallArgs<Service, Name>,
    ) => Answer<PhoneCallData<Service, Name>>
  }
}

/** Functions that are called alike. */
export const each = <Name extends string, Handler>(
  names: readonly Name[],
  createHandler: (name: Name) => Handler,
) => Object.fromEntries(names.map(name => [name, createHandler(name)])) as Readonly<Record<Name, Handler>>

/** Thrown when the driver went back without doing it. */
export class Cancelled extends Error {}

/** Fails when the phone takes too long, or never answers. */
export const inTime = <Data>(answer: Promise<Data>, longest: number, message: string): Promise<Data> =>
  Promise.race([
    answer,
    new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error(message)), longest)
    }),
  ])

export const createCall =
  (handlers: PhoneHandlers): Phone['call'] =>
  async (service, functionName, args) => {
    try {
      const functions = handlers[service] as Readonly<Record<string, (args: unknown) => unknown>> | undefined
      const handle = functions?.[functionName]
      if (!handle) throw new Error(`${service}.${functionName} is unknown`)
      return { status: 'succeeded', data: (await handle(args)) as never }
    } catch (error) {
      if (error instanceof Cancelled) return { status: 'cancelled' }
      return { status: 'failed', error: toFailure(error, `${service}.${functionName} failed`) }
    }
  }

/** An `Error` is one of ours and says enough. */
const toFailure = (reason: unknown, what: string): PhoneFailure => ({
  message: reason instanceof Error ? reason.message : `${what}: ${reasonOf(reason)}`,
})

/** Phones give their reasons as texts, numbers and records. */
export function reasonOf(reason: unknown): string {
  const text = isRecord(reason) ? (reason.message ?? reason.code ?? reason) : reason
  return typeof text === 'string' ? text : JSON.stringify(text)
}
