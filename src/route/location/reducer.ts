import { type Case, createReducer, on, replaceOn } from '../../store/reducer'
import {
  ACCOUNT_TYPE_SELECTION_CHANGED,
  DELIVERY_DAYS_SELECTION_CHANGED,
  LOCATION_ADDRESSLINE1_CHANGED,
  LOCATION_ADDRESSLINE2_CHANGED,
  LOCATION_CITY_CHANGED,
  LOCATION_COUNTRY_CHANGED,
  LOCATION_DESCRIPTION_CHANGED,
  LOCATION_DISTRICT_CHANGED,
  LOCATION_EMAIL_CHANGED,
  LOCATION_KEY_CHANGED,
  LOCATION_PHONE1_CHANGED,
  LOCATION_PHONE2_CHANGED,
  LOCATION_STATE_CHANGED,
  LOCATION_TAXID_CHANGED,
  LOCATION_TYPE_SELECTION_CHANGED,
  LOCATION_ZIPCODE_CHANGED,
  ORGANIZATION_SELECTION_CHANGED,
  PHONE1_TYPE_SELECTION_CHANGED,
  PHONE2_TYPE_SELECTION_CHANGED,
  RESET_LOCATION_STATE,
  SERVICE_TIME_SELECTION_CHANGED,
  SET_ADD_LOCATION_ERROR,
  WINDOW_TYPE_SELECTION_CHANGED,
} from '../actions'
import type { PickListOption } from '../actions/location'
import type { Table } from '../records'

type Texts = {
  readonly [Field in
    | 'key'
    | 'taxID'
    | 'description'
    | 'addressLine1'
    | 'addressLine2'
    | 'zipCode'
    | 'city'
    | 'state'
    | 'country'
    | 'district'
    | 'phone1'
    | 'phone2'
    | 'email']: string
}

/** A new customer's location, as the driver describes it. */
export interface NewLocationForm extends Texts {
  readonly phone1TypeSelected: PickListOption
  readonly phone2TypeSelected: PickListOption
  readonly organizationSelected: PickListOption
  readonly accountTypeSelected: PickListOption
  readonly locationTypeSelected: PickListOption
  readonly windowTypeSelected: PickListOption
  readonly serviceTimeSelected: PickListOption
  readonly deliveryDays: Table<true>
  /** By field. */
  readonly errors: Table<boolean>
}

const initialState: NewLocationForm = {
  key: '',
  taxID: '',
  description: '',
  addressLine1: '',
  addressLine2: '',
  zipCode: '',
  city: '',
  state: '',
  country: '',
  district: '',
  phone1: '',
  phone2: '',
  email: '',
  phone1TypeSelected: {},
  phone2TypeSelected: {},
  organizationSelected: {},
  accountTypeSelected: {},
  locationTypeSelected: {},
  windowTypeSelected: {},
  serviceTimeSelected: {},
  deliveryDays: {},
  errors: {},
}

/** The text fields by the actions that change them. Each action carries nothing but the text. */
const TEXT_FIELDS: Readonly<Record<string, keyof Texts>> = {
  [LOCATION_KEY_CHANGED]: 'key',
  [LOCATION_TAXID_CHANGED]: 'taxID',
  [LOCATION_DESCRIPTION_CHANGED]: 'description',
  [LOCATION_ADDRESSLINE1_CHANGED]: 'addressLine1',
  [LOCATION_ADDRESSLINE2_CHANGED]: 'addressLine2',
  [LOCATION_CITY_CHANGED]: 'city',
  [LOCATION_ZIPCODE_CHANGED]: 'zipCode',
  [LOCATION_STATE_CHANGED]: 'state',
  [LOCATION_COUNTRY_CHANGED]: 'country',
  [LOCATION_DISTRICT_CHANGED]: 'district',
  [LOCATION_PHONE1_CHANGED]: 'phone1',
  [LOCATION_PHONE2_CHANGED]: 'phone2',
  [LOCATION_EMAIL_CHANGED]: 'email',
}

const textCases = Object.entries(TEXT_FIELDS).map(
  ([type, field]): Case<NewLocationForm> => ({
    types: [type],
    step: (form, { payload }) => ({ ...form, [field]: Object.values(payload as object)[0] }),
  }),
)

export const locationFormReducer = createReducer(
  initialState,
  textCases,
  replaceOn(
    [
      PHONE1_TYPE_SELECTION_CHANGED,
      PHONE2_TYPE_SELECTION_CHANGED,
      ORGANIZATION_SELECTION_CHANGED,
      ACCOUNT_TYPE_SELECTION_CHANGED,
      LOCATION_TYPE_SELECTION_CHANGED,
      WINDOW_TYPE_SELECTION_CHANGED,
      SERVICE_TIME_SELECTION_CHANGED,
    ],
    (form, selection) => ({ ...form, ...selection }),
  ),
  on(DELIVERY_DAYS_SELECTION_CHANGED, ({ deliveryDays }, { day, isSelected }) => {
    if (isSelected) deliveryDays[day] = true
    else delete deliveryDays[day]
  }),
  on(SET_ADD_LOCATION_ERROR, (form, errors) => {
    form.errors = errors
  }),
  on(RESET_LOCATION_STATE, () => initialState),
)
