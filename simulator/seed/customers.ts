import { makeLocation } from '../factory'
import type { Data, Location } from '../records'

type Customer = readonly [
  name: string,
  address: string,
  district: string,
  latitude: number,
  longitude: number,
  type: 'BAR' | 'SHOP' | 'SUPER',
  contact: string,
  instructions?: string,
]

const CUSTOMERS = {
  ancla: [
    'Bar El Ancla',
    'Pérez Castellano 1412',
    'Ciudad Vieja',
    -34.90573,
    -56.21154,
    'BAR',
    'Rosa Methol',
  ],
  faro: [
    'Almacén del Faro',
    'Sarandí 365',
    'Ciudad Vieja',
    -34.90742,
    -56.20874,
    'SHOP',
    'Hugo Lema',
    'Ring twice, the bell is old',
  ],
  tango: [
    'Café Medio Tango',
    'Bartolomé Mitre 1378',
    'Ciudad Vieja',
    -34.90716,
    -56.20289,
    'BAR',
    'Inés Varela',
  ],
  puerta: ['Minimercado La Puerta', 'San José 1043', 'Centro', -34.90673, -56.19362, 'SHOP', 'Óscar Fleitas'],
  trebol: [
    'Supermercado Trébol',
    'Av. 18 de Julio 1574',
    'Cordón',
    -34.90492,
    -56.18183,
    'SUPER',
    'Gabriela Sosa',
    'Goods entrance on the side street, until noon',
  ],
  duende: [
    'Pizzería El Duende',
    'Tristán Narvaja 1520',
    'Cordón',
    -34.90112,
    -56.17681,
    'BAR',
    'Nicolás Brum',
  ],
  palermo: [
    'Kiosco Palermo',
    'Gonzalo Ramírez 1665',
    'Palermo',
    -34.91247,
    -56.18044,
    'SHOP',
    'Marta Olivera',
  ],
  rambla: [
    'Parador Rambla Sur',
    'Rambla Wilson 2010',
    'Parque Rodó',
    -34.91642,
    -56.17027,
    'BAR',
    'Diego Cabral',
    'Leave the kegs in the cold room',
  ],
  rodo: [
    'Autoservicio Rodó',
    'Bulevar España 2143',
    'Parque Rodó',
    -34.91058,
    -56.16932,
    'SHOP',
    'Silvia Techera',
  ],
  vuelta: [
    "Irish Pub O'Malley & Sons",
    'Luis de la Torre 815',
    'Punta Carretas',
    -34.92031,
    -56.15812,
    'BAR',
    'Kevin Ferreira',
  ],
  ellauri: [
    'Vinoteca Ellauri',
    'José Ellauri 743',
    'Punta Carretas',
    -34.91818,
    -56.15542,
    'SHOP',
    'Laura Bentancor',
  ],
  pocitos: [
    'Restaurante Pocitos Viejo',
    'Benito Blanco 1084',
    'Pocitos',
    -34.91187,
    -56.14889,
    'BAR',
    'Pablo Etcheverry',
  ],
  brasil: ['Almacén Brasil', 'Av. Brasil 2895', 'Pocitos', -34.90897, -56.14873, 'SHOP', 'Ana Cuadro'],
  puerto: [
    'Cantina Puerto del Buceo',
    'Rambla Armenia 3610',
    'Buceo',
    -34.90963,
    -56.13201,
    'BAR',
    'Mario Pintos',
  ],
  union: [
    'Provisión La Unión',
    'Av. 8 de Octubre 3712',
    'Unión',
    -34.87884,
    -56.13893,
    'SHOP',
    'Elsa Rivero',
  ],
  blanqueada: [
    'Bar La Blanqueada',
    'Av. 8 de Octubre 2910',
    'La Blanqueada',
    -34.88367,
    -56.15532,
    'BAR',
    'Jorge Duarte',
  ],
  reducto: [
    'Despensa Reducto',
    'Av. San Martín 2645',
    'Reducto',
    -34.87766,
    -56.18102,
    'SHOP',
    'Carmen Prieto',
  ],
} satisfies Record<string, Customer>

const COMPANY = { description: 'Río Ancho Distribution', taxType: 'RUT', taxID: '211003420017' }

export type CustomerName = keyof typeof CUSTOMERS

/** The warehouse, the customers and the place where the company itself gets its bills. */
export function addLocations(data: Data): Record<CustomerName | 'warehouse', Location> {
  const { nextId, lookups } = data
  const typeOf = (key: string) => lookups.LocationType.find(type => type.key === key)
  const [keyAccount, regular] = lookups.AccountType
  const hours = { monday: true, tuesday: true, wednesday: true, thursday: true, friday: true }
  const timeWindowType = {
    id: nextId('timeWindowType'),
    enabled: true,
    timeWindowTypeDays: [
      {
        id: nextId('timeWindow'),
        ...hours,
        tw1Open: '07:00:00',
        tw1Close: '12:30:00',
        tw2Open: '14:00:00',
        tw2Close: '19:00:00',
      },
      { id: nextId('timeWindow'), saturday: true, sunday: true, tw1Open: '08:00:00', tw1Close: '13:00:00' },
    ],
  }
  const warehouse = makeLocation(data, {
    key: 'MVD',
    description: 'Montevideo warehouse',
    addressLine1: 'Camino Carrasco 4820',
    district: 'Malvín Norte',
    latitude: -34.87312,
    longitude: -56.10384,
    locationType: typeOf('OWN'),
  })
  const customers = Object.entries(CUSTOMERS).map(([name, customer]: [string, Customer], index) => {
    const [description, addressLine1, district, latitude, longitude, type, contact, deliveryInstructions] =
      customer
    const location = makeLocation(data, {
      key: String(20410 + index * 7),
      description,
      legalName: `${description} S.R.L.`,
      addressLine1,
      district,
      zipCode: String(11000 + index * 100),
      latitude,
      longitude,
      deliveryInstructions,
      phone1: `+598 2 ${901 + index} ${4100 + index * 13}`,
      email: `${name}@customers.example`,
      locationType: typeOf(type),
      accountType: type === 'SUPER' ? keyAccount : regular,
      consignees: [
        { id: nextId('consignee'), name: contact, jobTitle: 'Owner' },
        { id: nextId('consignee'), name: 'Ana-María Rey', jobTitle: 'Counter' },
      ],
      timeWindowType,
      taxType: 'RUT',
      taxID: String(210_000_000_000 + index * 7919),
      appliedTax: 22,
    })
    return [name, location] as const
  })
  data.locations = [warehouse, ...customers.map(([, location]) => location)]
  // The papers that a driver hands out name the company as it is registered for him.
  for (const { key } of data.drivers)
    data.locations.push({ ...warehouse, ...COMPANY, id: nextId('location'), key })
  return { warehouse, ...Object.fromEntries(customers) } as Record<CustomerName | 'warehouse', Location>
}
