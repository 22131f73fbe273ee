const EN = { language: 'en', description: 'English' }
const ES = { language: 'es', description: 'Español' }

const template = (description: string, value: string, locale = EN, documentTemplateType = 'DOCUMENT') => ({
  description,
  value,
  locale,
  documentTemplateType,
})

interface InvoiceWords {
  title: string
  quantity: string
  product: string
  price: string
  amount: string
  tax: string
  total: string
}

const invoice = (words: InvoiceWords) => `<h1>${words.title}</h1>
<p>{{locationDescription}}<br>{{locationAddress}}<br>{{taxType}} {{taxId}}</p>
<table>
<tr><th>${words.quantity}</th><th>${words.product}</th><th>${words.price}</th><th>${words.amount}</th></tr>
{{#skuList}}<tr><td>{{unid}}</td><td>{{desc}}</td><td>{{price}}</td><td>{{subTotal}}</td></tr>{{/skuList}}
<tr><td></td><td>${words.tax} {{ivaPercentage}}%</td><td></td><td>{{iva}}</td></tr>
<tr><td></td><td><b>${words.total}</b></td><td></td><td><b>{{billTotal}}</b></td></tr>
</table>`

const ENGLISH = {
  quantity: 'Qty',
  product: 'Product',
  price: 'Price',
  amount: 'Amount',
  tax: 'Tax',
  total: 'Total',
}
const SPANISH = {
  quantity: 'Cant.',
  product: 'Producto',
  price: 'Precio',
  amount: 'Importe',
  tax: 'IVA',
  total: 'Total',
}

const REPORT = `<h1>Documents of the day</h1>
<p>Route {{routeKey}}, {{companyName}}</p>
<table>
{{#reportedBills}}<tr><td>{{documentNumber}}</td><td>{{locationLegalName}}</td><td>{{totalValue}}</td></tr>{{/reportedBills}}
</table>
<table>{{#allPayments}}<tr><td>{{description}}</td><td>{{amount}}</td></tr>{{/allPayments}}</table>`

const price = 'skusPrices[sku.key].price'
const tax = 'result.subTotalOrder * skuPrice.tax / 100'
/** All that changes hands, in cases: a pallet holds 60 of them. */
const cases = `(lineItem.actualSize1 || lineItem.actualPickupSize1 || 0)
  + (lineItem.actualSize2 || lineItem.actualPickupSize2 || 0) / (sku.secondaryQty || 1)
  + (lineItem.actualSize3 || lineItem.actualPickupSize3 || 0) * 60`

/** Nothing is given back for a gift. */
const credited = `(lineItem.bonusKey ? 0 : ${price})`

/** What the driver took for a line sold from the truck, less the tax in it. */
const takenWithoutTax = '(lineItem.totalPrice || 0) / (1 + skusPrices[sku.key].tax / 100)'

/** The first rule whose filter is true applies, so their order is part of their meaning. */
export const billingRules = () => [
  {
    billingAppliedRuleType: 'ORDER',
    filter: 'orderClass.pickup',
    consolidation: 'CREDIT',
    lineItemTaxFormula: `${price} * (${cases})`,
    orderTaxFormula: tax,
  },
  {
    billingAppliedRuleType: 'ORDER',
    filter: 'true',
    consolidation: 'DEBIT',
    lineItemTaxFormula: `${price} * (${cases})`,
    orderTaxFormula: tax,
  },
  {
    billingAppliedRuleType: 'DOCUMENT',
    filter: 'isNewOrder',
    consolidation: 'DEBIT',
    lineItemUnitPrice: `${takenWithoutTax} / (${cases})`,
    lineItemTaxFormula: takenWithoutTax,
    orderTaxFormula: tax,
    templates: [
      template('Invoice', invoice({ ...ENGLISH, title: 'Invoice' })),
      template('Factura', invoice({ ...SPANISH, title: 'Factura' }), ES),
    ],
  },
  {
    billingAppliedRuleType: 'DOCUMENT',
    filter:
      '!orderClass.pickup && items.some(item => !item.bonusKey && (isCancelled(item) || isPartialDelivery(item)))',
    consolidation: 'CREDIT',
    lineItemUnitPrice: credited,
    lineItemTaxFormula: `${credited} * unid`,
    orderTaxFormula: tax,
    templates: [
      template('Credit note', invoice({ ...ENGLISH, title: 'Credit note' })),
      template('Nota de crédito', invoice({ ...SPANISH, title: 'Nota de crédito' }), ES),
    ],
  },
  ...(
    [
      ['bill', 'DEBIT', 'Missing goods'],
      ['credit', 'CREDIT', 'Surplus goods'],
    ] as const
  ).map(([type, consolidation, title]) => ({
    billingAppliedRuleType: 'DOCUMENT',
    filter: `selfBillingType === '${type}'`,
    consolidation,
    lineItemUnitPrice: price,
    lineItemTaxFormula: `${price} * (${cases})`,
    orderTaxFormula: tax,
    templates: [template(title, invoice({ ...ENGLISH, title }))],
  })),
  {
    billingAppliedRuleType: 'DOCUMENT',
    filter: "word === 'documentReport'",
    templates: [template('Documents of the day', REPORT)],
  },
  ...Object.entries({
    SUBJECT: "(order.newOrder ? 'Invoice ' : 'Credit note ') + order.number",
    BODY: 'Please find your invoice attached. Thank you for your order.',
    ATTACHMENT: invoice({ ...ENGLISH, title: '{{documentName}}' }),
  }).map(([component, value]) => ({
    billingAppliedRuleType: 'DOCUMENT',
    filter: `emailComponent === '${component}'`,
    templates: [template(component, value, EN, 'EMAIL')],
  })),
  // A new order that counts as credit may be above the customer's limit: what he gives back never is.
  { billingAppliedRuleType: 'REPORT', filter: 'orderClass.pickup && !isNewOrder', consolidation: 'CREDIT' },
  { billingAppliedRuleType: 'REPORT', filter: 'true', consolidation: 'DEBIT' },
]

const PICKUPS = `<h2>{{pickupMaterialTitle}}</h2>
<table>
<tr><th>{{itemLabel}}</th><th>{{plannedLabel}}</th><th>{{collectedLabel}}</th></tr>
{{#plannedMaterials}}<tr><td>{{description}}</td><td>{{plannedSize1}}</td><td>{{collectedSize1}}</td></tr>{{/plannedMaterials}}
{{#nonPlannedMaterials}}<tr><td>{{description}}</td><td></td><td>{{collectedSize1}}</td></tr>{{/nonPlannedMaterials}}
</table>`

export const mobileDocuments = () => [
  {
    description: 'Returned packaging',
    module: { key: 'VelmoraMerchandiser' },
    documentTemplate: { value: PICKUPS },
    filter: 'stop.orders.length > 0',
    context: 'STOP',
  },
]
