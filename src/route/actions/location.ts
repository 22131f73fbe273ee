import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { Id } from '../../server/records'

/** What was chosen from a list; before, it's a record without fields. */
export interface PickListOption {
  readonly value?: Id | string
  readonly label?: string
}

const answers = createAnswers('location')
const define = createPlainActions('location')

export const ADD_LOCATION = answers('ADD_LOCATION')

/** The fields in which something is missing or wrong. */
export const [SET_ADD_LOCATION_ERROR, setAddLocationError] = define(
  'SET_ADD_LOCATION_ERROR',
  (errors: Readonly<Record<string, boolean>>) => errors,
)
export const [RESET_LOCATION_STATE, resetLocationState] = define('RESET_LOCATION_STATE')

/** The actions of a field carry its value under a name of its own. */
const field =
  <Value>() =>
  <Name extends string>(type: string, name: Name) =>
    define(type, (value: Value) => ({ [name]: value }) as { readonly [Key in Name]: Value })
const text = field<string>()
const choice = field<PickListOption>()

export const [LOCATION_KEY_CHANGED, changeLocationKey] = text('LOCATION_KEY_CHANGED', 'keyInput')
export const [LOCATION_TAXID_CHANGED, changeLocationTaxID] = text('LOCATION_TAXID_CHANGED', 'taxIDInput')
export const [LOCATION_DESCRIPTION_CHANGED, changeLocationDescription] = text(
  'LOCATION_DESCRIPTION_CHANGED',
  'descriptionInput',
)
export const [LOCATION_ADDRESSLINE1_CHANGED, changeLocationAddressline1] = text(
  'LOCATION_ADDRESSLINE1_CHANGED',
  'address1Input',
)
export const [LOCATION_ADDRESSLINE2_CHANGED, changeLocationAddressline2] = text(
  'LOCATION_ADDRESSLINE2_CHANGED',
  'address2Input',
)
export const [LOCATION_CITY_CHANGED, changeLocationCity] = text('LOCATION_CITY_CHANGED', 'cityInput')
export const [LOCATION_ZIPCODE_CHANGED, changeLocationZipCode] = text(
  'LOCATION_ZIPCODE_CHANGED',
  'zipCodeInput',
)
export const [LOCATION_STATE_CHANGED, changeLocationState] = text('LOCATION_STATE_CHANGED', 'stateInput')
export const [LOCATION_COUNTRY_CHANGED, changeLocationCountry] = text(
  'LOCATION_COUNTRY_CHANGED',
  'countryInput',
)
export const [LOCATION_DISTRICT_CHANGED, changeLocationDistrict] = text(
  'LOCATION_DISTRICT_CHANGED',
  'districtInput',
)
export const [LOCATION_PHONE1_CHANGED, changeLocationPhone1] = text('LOCATION_PHONE1_CHANGED', 'phone1Input')
export const [LOCATION_PHONE2_CHANGED, changeLocationPhone2] = text('LOCATION_PHONE2_CHANGED', 'phone2Input')
export const [LOCATION_EMAIL_CHANGED, changeLocationEmail] = text('LOCATION_EMAIL_CHANGED', 'emailInput')

export const [PHONE1_TYPE_SELECTION_CHANGED, changePhone1TypeSelection] = choice(
  'PHONE1_TYPE_SELECTION_CHANGED',
  'phone1TypeSelected',
)
export const [PHONE2_TYPE_SELECTION_CHANGED, changePhone2TypeSelection] = choice(
  'PHONE2_TYPE_SELECTION_CHANGED',
  'phone2TypeSelected',
)
export const [ORGANIZATION_SELECTION_CHANGED, changeOrganizationSelection] = choice(
  'ORGANIZATION_SELECTION_CHANGED',
  'organizationSelected',
)
export const [LOCATION_TYPE_SELECTION_CHANGED, changeLocationTypeSelection] = choice(
  'LOCATION_TYPE_SELECTION_CHANGED',
  'locationTypeSelected',
)
export const [ACCOUNT_TYPE_SELECTION_CHANGED, changeAccountTypeSelection] = choice(
  'ACCOUNT_TYPE_SELECTION_CHANGED',
  'accountTypeSelected',
)
export const [WINDOW_TYPE_SELECTION_CHANGED, changeWindowTypeSelection] = choice(
  'WINDOW_TYPE_SELECTION_CHANGED',
  'windowTypeSelected',
)
export const [SERVICE_TIME_SELECTION_CHANGED, changeServiceTimeSelection] = choice(
  'SERVICE_TIME_SELECTION_CHANGED',
  'serviceTimeSelected',
)

export const [DELIVERY_DAYS_SELECTION_CHANGED, changeDeliveryDays] = define(
  'DELIVERY_DAYS_SELECTION_CHANGED',
  (day: string, isSelected: boolean) => ({ day, isSelected }),
)
