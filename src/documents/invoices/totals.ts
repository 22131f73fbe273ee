import { add, divide, multiply, toFixed } from '../../util/decimal'

/** Amounts in documents are texts with two decimals, as their templates show them. */
export const toAmountText = (amount = 0): string => toFixed(amount, 2)

/**
 * Whole per cents of the exact tax: 22% of 10.05 are 2.211, and 2.21 would be 21%. So would 21.999999996, as formulas
 * compute. Where money has no cents, 19% of 2134 are 405, which would be 18%.
 */
function getPercentage(subTotal: number, tax: number): number {
  const exact = Number(toFixed(divide(multiply(100, tax), subTotal), 6))
  const nearest = Math.round(exact)
  const isWholeTax = Number.isInteger(tax) && Math.abs(tax - (subTotal * nearest) / 100) <= 0.5
  return isWholeTax ? nearest : Math.trunc(exact)
}

/** How a document adds up: the total is that of the amounts above it, to the cent. */
export function getTotals(subTotal: number, tax = 0) {
  const [subTotalOrder, iva] = [toAmountText(subTotal), toAmountText(tax)]
  return {
    subTotalOrder,
    iva,
    ivaPercentage: getPercentage(subTotal, tax),
    appliedTax: '22.00',
    billTotal: toAmountText(add(Number(subTotalOrder), Number(iva))),
  }
}
