import type { Data, Sku } from '../records'

const VAT = 22

interface Product {
  description: string
  brand: string
  /** Of a case, or of a unit of what doesn't come in cases. */
  price: number
  unitsPerCase?: number
  group?: string
  /** Brings its bottles back. */
  empties?: 'emptyBeer' | 'emptyCola'
}

const PRODUCTS = {
  lager: {
    description: 'Cerro Alto Lager 1 L returnable',
    brand: 'Cerro Alto',
    price: 1100,
    unitsPerCase: 12,
    empties: 'emptyBeer',
  },
  lagerCan: {
    description: 'Cerro Alto Lager 473 ml can',
    brand: 'Cerro Alto',
    price: 1650,
    unitsPerCase: 24,
  },
  stout: { description: 'Cerro Alto Stout 473 ml can', brand: 'Cerro Alto', price: 1800, unitsPerCase: 24 },
  keg: { description: 'Cerro Alto Lager keg 30 L', brand: 'Cerro Alto', price: 4200 },
  cola: { description: 'Costa Cola 2.25 L', brand: 'Costa', price: 650, unitsPerCase: 6 },
  colaGlass: {
    description: 'Costa Cola 1 L returnable',
    brand: 'Costa',
    price: 700,
    unitsPerCase: 12,
    empties: 'emptyCola',
  },
  grapefruit: { description: 'Costa Grapefruit 1.5 L', brand: 'Costa', price: 550, unitsPerCase: 6 },
  water: { description: 'Serrana still water 600 ml', brand: 'Serrana', price: 400, unitsPerCase: 12 },
  sparkling: { description: 'Serrana sparkling water 1.5 L', brand: 'Serrana', price: 350, unitsPerCase: 6 },
  wine: { description: 'Prado Viejo Tannat 750 ml', brand: 'Prado Viejo', price: 1900, unitsPerCase: 6 },
  ice: { description: 'Ice cubes 5 kg', brand: 'Polar', price: 150 },
} satisfies Record<string, Product>

const PACKAGING = {
  emptyBeer: {
    description: 'Empty beer bottle 1 L',
    brand: 'Cerro Alto',
    price: 300,
    unitsPerCase: 12,
    group: '1 L',
  },
  emptyCola: {
    description: 'Empty cola bottle 1 L',
    brand: 'Costa',
    price: 300,
    unitsPerCase: 12,
    group: '1 L',
  },
  emptyKeg: { description: 'Empty keg 30 L', brand: 'Cerro Alto', price: 2500 },
  crate: { description: 'Crate for 12 bottles', brand: 'Polar', price: 250 },
} satisfies Record<string, Product>

export type ProductName = keyof typeof PRODUCTS | keyof typeof PACKAGING

/** What the company sells and what comes back, with prices and how many bottles a case brings back. */
export function addProducts(data: Data): Record<ProductName, Sku> {
  const { nextId, lookups } = data
  const [cases, units, pallets] = lookups.SizeAlias
  const [beverages, returnables] = lookups.SkuType as Required<Sku>['skuType'][]
  const organization = lookups.Organization[0]!

  const add = (product: Product, skuType: Sku['skuType'], tax: number, crate?: Sku): Sku => {
    const { description, brand, price, unitsPerCase, group } = product
    const id = nextId('sku')
    const sku: Sku = {
      id,
      key: String(id).padStart(18, '0'),
      description,
      brand,
      organization,
      skuType,
      skuGroup: { id: nextId('skuGroup'), key: group ?? brand, description: group ?? brand },
      baseUnit: units,
      ...(unitsPerCase && { secondaryUnit: cases, tertiaryUnit: pallets, secondaryQty: unitsPerCase }),
      ...(crate && { secondaryCompound: crate, secondaryCompoundQty: 1 }),
    }
    data.skus.push(sku)
    data.skuPrices.push({ id: nextId('skuPrice'), sku, organization, price, tax, appliedTax: tax })
    return sku
  }

  const crate = add(PACKAGING.crate, returnables, 0)
  const packaging = {
    crate,
    emptyBeer: add(PACKAGING.emptyBeer, returnables, 0, crate),
    emptyCola: add(PACKAGING.emptyCola, returnables, 0, crate),
    emptyKeg: add(PACKAGING.emptyKeg, returnables, 0),
  }
  const products = Object.entries(PRODUCTS).map(([name, product]: [string, Product]) => {
    const sku = add(product, beverages, VAT, product.empties && crate)
    if (product.empties)
      data.skuSizeConversions.push({
        id: nextId('skuSizeConversion'),
        sku,
        skuChild: packaging[product.empties],
        qty: product.unitsPerCase ?? 1,
        sizeAlias: units!,
        parentSkuSizeAlias: cases!,
      })
    return [name, sku]
  })
  return { ...packaging, ...Object.fromEntries(products) }
}
