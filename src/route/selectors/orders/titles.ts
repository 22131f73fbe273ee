import type { IntlShape } from 'react-intl'
import { truncateText } from '../../../util/truncateText'
import { BRAND, MANIFEST, ORDER, SKU, STOP } from '../../recordKinds'
import type { Id } from '../../records'
import { SPECIAL_STOP_TYPES } from '../../rules/stopTypes'
import type { PaymentLine } from './paymentLines'

/** Longest titles in lists, in characters. */
const MAX_GROUP_TITLE_LENGTH = 31
const MAX_GROUP_SUBTITLE_LENGTH = 40
const MAX_ITEM_TITLE_LENGTH = 27

interface Keyed {
  readonly key?: string
}
interface TitledSku extends Keyed {
  readonly description?: string
}
interface TitledStop extends Keyed {
  readonly location?: TitledSku & { readonly [Line in (typeof ADDRESS_LINES)[number]]?: string }
  readonly stopType?: TitledSku & { readonly type?: string }
}
interface TitledOrder {
  readonly number?: string
  readonly description?: string
  readonly newOrder?: boolean
  readonly paymentDescription?: readonly PaymentLine[]
}
interface TitledLineItem {
  readonly sku?: TitledSku
  readonly lineItemID?: string
  readonly bonusKey?: string
}

/** The record behind a row of a list. What it holds depends on its kind. */
interface TitledEntity extends TitledStop, TitledOrder, TitledLineItem {
  readonly id: Id | string
}
interface TitledRow {
  readonly type: string
  readonly entity: TitledEntity
}

/** Writes texts and amounts in the driver's language. */
type Formatter = Pick<IntlShape, 'formatMessage' | 'formatNumber'>

const ADDRESS_LINES = ['addressLine1', 'addressLine2', 'zipCode', 'city', 'state', 'country'] as const

const join = (separator: string, ...texts: readonly (string | undefined)[]): string =>
  texts.filter(Boolean).join(separator)

const getKey = ({ key = '' }: Keyed): string => key
const getBrandTitle = ({ id }: { readonly id?: Id | string }): string => `${id ?? ''}`
export const getOrderTitle = ({ number = '' }: TitledOrder): string => number

export const getSkuTitle = (sku: TitledSku | undefined): string => sku?.description ?? ''
/** The server fills keys up with zeros, which nobody wants to read: "000123" is shown as "123". */
export const getSkuKey = (sku: TitledSku | undefined): string => (sku?.key ?? '').replace(/^0+(?=.)/, '')
export const getSkuTitleWithKey = (sku: TitledSku | undefined): string =>
  join(' ', getSkuKey(sku), getSkuTitle(sku))
const getLineItemTitle = ({ sku, lineItemID = '' }: TitledLineItem): string =>
  sku ? getSkuTitleWithKey(sku) : lineItemID
const getLineItemSubtitle = ({ bonusKey = '' }: TitledLineItem): string => bonusKey
const getManifestTitle = ({ sku, id }: Pick<TitledEntity, 'sku' | 'id'>): string =>
  sku ? getSkuTitleWithKey(sku) : `${id}`

interface Noted {
  readonly udfs?: readonly { readonly key?: string; readonly value?: string }[]
}
/** What the company notes of its goods in fields of its own, such as the lot: "LOT 4711". */
export const getOwnFields = ({ udfs = [] }: Noted): string =>
  join(' · ', ...udfs.map(({ key = '', value }) => value && join(' ', key.slice(0, 3), value)))

export const getStopTitle = ({ location, stopType }: TitledStop): string =>
  join(
    ' - ',
    location?.key ?? stopType?.key ?? stopType?.type,
    location?.description ?? stopType?.description,
  )
export function getStopAddress({ location = {} }: TitledStop, withStateAndCountry = false): string {
  const { addressLine1, addressLine2, zipCode, city, state, country } = location
  const region = withStateAndCountry ? [state, country] : []
  return join(' - ', join(', ', addressLine1, addressLine2), zipCode, city, ...region)
}

/** The beginning of the icon's name for a stop that repeats another one. */
export const getClonedStopIcon = ({ key }: Keyed): 'clone-' | '' => (key?.includes('clone') ? 'clone-' : '')
/** The name of the icon for a stop at which no customer is served. */
export function getSpecialStopType({ stopType }: TitledStop): string | undefined {
  const special = SPECIAL_STOP_TYPES.find(type => type === stopType?.type)
  return special && `vl-${special.toLowerCase().replace('_', '-')}`
}

/** What is known of the order, or how it's paid: a line for each payment. */
export function getOrderSubtitle(
  { description, newOrder, paymentDescription = [] }: TitledOrder,
  currency: string,
  { formatMessage, formatNumber }: Formatter,
): string {
  const cut = (text: string) => truncateText(text, MAX_GROUP_SUBTITLE_LENGTH)
  const resale = newOrder ? formatMessage({ id: 'driver.resale' }) : ''
  if (description) return cut(description)
  const payments = paymentDescription.map(payment =>
    cut(
      `${payment.description || resale} | ${formatNumber(payment.amount, { style: 'currency', currency })}`,
    ),
  )
  return payments.join('\n') || cut(resale)
}

type GetTitle = (entity: TitledEntity) => string
const cutTo =
  (maxLength: number, getTitle: GetTitle): GetTitle =>
  entity =>
    truncateText(getTitle(entity), maxLength)

const ITEM_TITLES: Readonly<Record<string, GetTitle>> = {
  [STOP]: cutTo(MAX_ITEM_TITLE_LENGTH, getStopTitle),
  [ORDER]: cutTo(MAX_ITEM_TITLE_LENGTH, getOrderTitle),
  [MANIFEST]: getManifestTitle,
}
/** The title of a row that stands in a group. */
export const getItemTitle = ({ type, entity }: TitledRow): string =>
  (ITEM_TITLES[type] ?? getLineItemTitle)(entity)

const GROUP_TITLES: Readonly<Record<string, GetTitle>> = {
  [STOP]: cutTo(MAX_GROUP_TITLE_LENGTH, getStopTitle),
  [ORDER]: cutTo(MAX_GROUP_TITLE_LENGTH, getOrderTitle),
  [SKU]: getSkuTitleWithKey,
  [BRAND]: cutTo(MAX_GROUP_TITLE_LENGTH, getBrandTitle),
}
const getOtherGroupTitle = cutTo(MAX_GROUP_TITLE_LENGTH, getKey)
export const getGroupTitle = ({ type, entity }: TitledRow): string =>
  (GROUP_TITLES[type] ?? getOtherGroupTitle)(entity)

export function getItemSubtitle({ type, entity }: TitledRow, currency: string, intl: Formatter): string {
  if (type === ORDER) return getOrderSubtitle(entity, currency, intl)
  return truncateText(getLineItemSubtitle(entity), MAX_GROUP_SUBTITLE_LENGTH)
}
