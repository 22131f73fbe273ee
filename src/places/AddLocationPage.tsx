import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { ActionButton } from '../frame/ActionButton'
import { PageWithToolbars } from '../frame/PageWithToolbars'
import type { TextKey } from '../i18n/messages'
import { Card, Cards } from '../kit/Card'
import { RowFields } from '../kit/RowFields'
import {
  changeAccountTypeSelection,
  changeLocationAddressline1,
  changeLocationAddressline2,
  changeLocationCity,
  changeLocationCountry,
  changeLocationDescription,
  changeLocationDistrict,
  changeLocationEmail,
  changeLocationKey,
  changeLocationPhone1,
  changeLocationPhone2,
  changeLocationState,
  changeLocationTaxID,
  changeLocationTypeSelection,
  changeLocationZipCode,
  changeOrganizationSelection,
  changePhone1TypeSelection,
  changePhone2TypeSelection,
  changeServiceTimeSelection,
  changeWindowTypeSelection,
} from '../route/actions'
import {
  getAddLocationType,
  getLocationAccountType,
  getLocationAddress1,
  getLocationAddress2,
  getLocationCity,
  getLocationCountry,
  getLocationDescription,
  getLocationDistrict,
  getLocationEmail,
  getLocationKey,
  getLocationOrganization,
  getLocationPhone1,
  getLocationPhone2,
  getLocationServiceTime,
  getLocationState,
  getLocationTaxID,
  getLocationWindowType,
  getLocationZipCode,
  getSelectedAccountTypeId,
  getSelectedLocationTypeId,
  getSelectedOrganizationId,
  getSelectedPhone1TypeId,
  getSelectedPhone2TypeId,
  getSelectedServiceTimeId,
  getSelectedWindowTypeId,
} from '../route/selectors'
import { bind } from '../store/bind'
import { choiceField, dayField, getPhoneTypes, textField } from './fields'
import { submitLocation } from './newLocation'

/** The cards of the form with their fields, each in its order. */
const SECTIONS = Object.entries({
  locationInformation: [
    textField('key', getLocationKey, changeLocationKey, { limit: 45, mark: 'locationKey' }),
    textField('taxID', getLocationTaxID, changeLocationTaxID, { limit: 25 }),
    textField('description', getLocationDescription, changeLocationDescription, { limit: 45 }),
    choiceField(
      'organizationid',
      getLocationOrganization,
      getSelectedOrganizationId,
      changeOrganizationSelection,
      'organization',
    ),
    choiceField(
      'driver.locationType.title',
      getAddLocationType,
      getSelectedLocationTypeId,
      changeLocationTypeSelection,
      'locationType',
    ),
    choiceField(
      'timewindowtypeid',
      getLocationWindowType,
      getSelectedWindowTypeId,
      changeWindowTypeSelection,
    ),
    choiceField(
      'servicetimetypeid',
      getLocationServiceTime,
      getSelectedServiceTimeId,
      changeServiceTimeSelection,
    ),
    choiceField(
      'driver.accountType.title',
      getLocationAccountType,
      getSelectedAccountTypeId,
      changeAccountTypeSelection,
    ),
  ],
  addressInformation: [
    textField('driver.addressLine1.title', getLocationAddress1, changeLocationAddressline1, { limit: 255 }),
    textField('driver.addressLine2.title', getLocationAddress2, changeLocationAddressline2, { limit: 255 }),
    textField('driver.city.title', getLocationCity, changeLocationCity, { limit: 45 }),
    textField('driver.zipcode.title', getLocationZipCode, changeLocationZipCode, { limit: 15 }),
    textField('driver.state.title', getLocationState, changeLocationState, { limit: 4 }),
    textField('driver.district.title', getLocationDistrict, changeLocationDistrict, { limit: 45 }),
    textField('driver.country.title', getLocationCountry, changeLocationCountry, { limit: 5 }),
  ],
  contactInformation: [
    textField('driver.phone1.title', getLocationPhone1, changeLocationPhone1, { limit: 30, type: 'tel' }),
    textField('driver.phone2.title', getLocationPhone2, changeLocationPhone2, { limit: 30, type: 'tel' }),
    choiceField('phone1type', getPhoneTypes, getSelectedPhone1TypeId, changePhone1TypeSelection),
    choiceField('phone2type', getPhoneTypes, getSelectedPhone2TypeId, changePhone2TypeSelection),
    textField('driver.email.title', getLocationEmail, changeLocationEmail, { limit: 45, type: 'email' }),
  ],
  deliveryDays: [
    dayField('monday', 'M'),
    dayField('tuesday', 'T'),
    dayField('wednesday', 'W'),
    dayField('thursday', 'R'),
    dayField('friday', 'F'),
    dayField('saturday', 'S'),
    dayField('sunday', 'U'),
  ],
} satisfies Partial<Record<TextKey, unknown>>)

/** A customer whom the office doesn't know yet. */
export const AddLocationPage = bind(
  {},
  { submit: () => submitLocation },
)(({ submit }) => {
  const { formatMessage } = useIntl()
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'menu.add.location' })}
      bottomBarItemsRight={
        <ActionButton
          id="ok"
          label={formatMessage({ id: 'general.button.ok' })}
          icon={<IconCheck />}
          action={submit}
        />
      }
    >
      <Cards>
        {SECTIONS.map(([title, fields]) => (
          <Card key={title} isFlush title={formatMessage({ id: title as TextKey })}>
            <RowFields>
              {fields.map((Field, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the fields never change
                <Field key={index} />
              ))}
            </RowFields>
          </Card>
        ))}
      </Cards>
    </PageWithToolbars>
  )
})
