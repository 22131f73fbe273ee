import type { Id, Named, Ref } from '../../server/records'

export const REASON_CODE_KINDS = ['delivery', 'over', 'short', 'damaged', 'pickup'] as const

export const hasReason = (reason: Partial<Ref> | undefined): boolean => reason?.id !== undefined

/** Other apps give reasons by key or description, in place of an id. */
type GivenReasons = {
  readonly [Field in `${(typeof REASON_CODE_KINDS)[number]}ReasonCode`]?: {
    readonly id?: Id
    readonly key?: string
  }
}

function withKnownReasons<Item extends GivenReasons>(item: Item, reasonCodes: readonly Named[]): Item {
  const known: Record<string, { readonly id: Id } | undefined> = {}
  for (const kind of REASON_CODE_KINDS) {
    const key = item[`${kind}ReasonCode`]?.key
    if (!key) continue
    const id = reasonCodes.find(reason => reason.key === key || reason.description === key)?.id
    known[`${kind}ReasonCode`] = id ? { id } : undefined
  }
  return { ...item, ...known }
}

/** Puts ids in place of the keys of reasons, in an order and its line items. Unknown reasons are left out. */
export const mapReasonCodeKeysToIds = <
  Order extends GivenReasons & { readonly lineItems?: readonly GivenReasons[] },
>(
  order: Order,
  reasonCodes: readonly Named[],
): Order => ({
  ...withKnownReasons(order, reasonCodes),
  lineItems: order.lineItems?.map(lineItem => withKnownReasons(lineItem, reasonCodes)),
})
