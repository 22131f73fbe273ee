import type { Data, Driver } from '../records'

/** All seeded users have it. */
export const PASSWORD = 'Camion-12'

/** Fills the company with people, trucks and ways to pay. */
export function addPeople(data: Data) {
  const { nextId, lookups } = data
  const organization = lookups.Organization[0]!

  const addDriver = (login: string, name: string, driverType: Driver['driverType'], isExpired = false) => {
    const id = nextId('driver')
    data.users.push({ login, password: PASSWORD, isExpired })
    const driver: Driver = {
      id,
      login,
      name,
      key: `D${id}`,
      organization,
      driverType,
      trailview: true,
      unitSystem: 'METRIC',
      udfs: [
        { id: nextId('udf'), key: 'DRIVERLETTER', value: name.slice(0, 1) },
        { id: nextId('udf'), key: 'DRIVERSEQ', value: '0000412' },
      ],
    }
    data.drivers.push(driver)
    return driver
  }

  const lucia = addDriver('lucia', 'Lucía Pereira', 'DRIVER')
  const mateo = addDriver('mateo', 'Mateo Silva', 'DRIVER', true)
  const bruno = addDriver('bruno', 'Bruno Acosta', 'HELPER')
  addDriver('carla', 'Carla Núñez', 'HELPER')
  addDriver('dario', 'Darío Luna', 'HELPER')
  data.users.push({ login: 'oficina', password: PASSWORD })

  for (const [key, description, enabled] of [
    ['TRUCK-1', '12 t truck, SBT 4127', true],
    ['TRUCK-2', '8 t truck, SBT 4390', true],
    ['VAN-1', 'Van, SCF 1188', true],
    ['TRUCK-0', '8 t truck, sold', false],
  ] as const)
    data.equipment.push({ id: nextId('equipment'), key, description, enabled, organization })

  const [cash, card, check, account] = [
    { key: 'CASH', description: 'Cash', allowPendingPayment: true },
    { key: 'CARD', description: 'Card', askPaymentDocument: '1', documentSize: 6, allowPendingPayment: true },
    {
      key: 'CHECK',
      description: 'Bank check',
      askPaymentDocument: '2',
      documentSize: 8,
      documentMask: '^(\\d+)(\\d{3})$',
      numberOfDays: 60,
      allowPendingPayment: true,
    },
    { key: 'ACCOUNT', description: 'On account', allowPendingPayment: false },
  ].map(method => ({ id: nextId('paymentMethod'), ...method }))
  data.paymentMethods = [cash!, card!, check!, account!]
  // An order can be switched among what is paid at once; copies, because each would list the others for ever.
  const paidAtOnce = [cash!, card!, check!]
  const copies = paidAtOnce.map(method => ({ ...method }))
  for (const method of paidAtOnce)
    Object.assign(method, { paymentMethodsTo: copies.filter(({ id }) => id !== method.id) })
  return { lucia, mateo, bruno, cash: cash!, card: card!, check: check!, account: account! }
}
