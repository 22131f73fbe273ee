import { add, divide, multiply, toFixed } from '../../util/decimal'

/** Amounts in documents are texts with two decimals, as their templates show them. */
export const toAmountText = (amount = 0): string => toFixed(amount, 2)

/** How a document adds up: the total is that of the amounts above it, to the cent. */
export function getTotals(subTotal: number, tax = 0) {
  const [subTotalOrder, iva] = [toAmountText(subTotal), toAmountText(tax)]
  return {
    subTotalOrder,
    iva,
    // By the exact tax: 22% of 10.05 are 2.211, and 2.21 would be 21%. So would 21.999999996, as formulas compute.
    ivaPercentage: Math.trunc(Number(toFixed(divide(multiply(100, tax), subTotal), 6))),
    appliedTax: '22.00',
    billTotal: toAmountText(add(Number(subTotalOrder), Number(iva))),
  }
}
