import { createSelector } from 'reselect'
import type { NewLocation } from '../../../server/operations/locations'
import type { Ref } from '../../../server/records'
import type { RootState } from '../../../store/state'
import type { PickListOption } from '../../actions/location'
import type { NewLocationForm } from '../../location/reducer'

// A new customer's location, while the driver describes it.

const getForm = ({ route }: RootState): NewLocationForm => route.location
const field =
  <Name extends keyof NewLocationForm>(name: Name) =>
  (state: RootState): NewLocationForm[Name] =>
    getForm(state)[name]

export const getLocationKey = field('key')
export const getLocationTaxID = field('taxID')
export const getLocationDescription = field('description')
export const getLocationAddress1 = field('addressLine1')
export const getLocationAddress2 = field('addressLine2')
export const getLocationCity = field('city')
export const getLocationZipCode = field('zipCode')
export const getLocationState = field('state')
export const getLocationDistrict = field('district')
export const getLocationCountry = field('country')
export const getLocationPhone1 = field('phone1')
export const getLocationPhone2 = field('phone2')
export const getLocationEmail = field('email')
export const getErrors = field('errors')

/** What was chosen from lists: options, each with the id as its value. */
export const getSelectedAccountTypeId = field('accountTypeSelected')
export const getSelectedOrganizationId = field('organizationSelected')
export const getSelectedLocationTypeId = field('locationTypeSelected')
export const getSelectedWindowTypeId = field('windowTypeSelected')
export const getSelectedServiceTimeId = field('serviceTimeSelected')
export const getSelectedPhone1TypeId = field('phone1TypeSelected')
export const getSelectedPhone2TypeId = field('phone2TypeSelected')
export const getSelectedDays = field('deliveryDays')

const toRef = ({ value }: PickListOption) => ({ id: value }) as Ref
const toOptionalRef = (option: PickListOption) => (option.value ? toRef(option) : undefined)
const toText = ({ value }: PickListOption) => (value === undefined ? undefined : String(value))

/** The location for the server. */
export const getAllLocationParameters = createSelector(
  [getForm],
  ({
    organizationSelected,
    locationTypeSelected,
    accountTypeSelected,
    windowTypeSelected,
    serviceTimeSelected,
    phone1TypeSelected,
    phone2TypeSelected,
    deliveryDays,
    errors: _,
    ...texts
  }): NewLocation => ({
    ...texts,
    organization: toRef(organizationSelected),
    locationType: toRef(locationTypeSelected),
    accountType: toOptionalRef(accountTypeSelected),
    timeWindowType: toOptionalRef(windowTypeSelected),
    serviceTimeType: toOptionalRef(serviceTimeSelected),
    phone1Type: toText(phone1TypeSelected),
    phone2Type: toText(phone2TypeSelected),
    deliveryDays: Object.keys(deliveryDays).join(','),
  }),
)
