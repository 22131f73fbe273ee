import { createSelector } from 'reselect'
import type { SizeAliasRecord, SizeSlot } from '../server/records'
import type { RootState } from '../store/state'
import { fieldsOf } from './fieldSelectors'

export * from './approvalSelectors'
export * from './hoursOfServiceSelectors'
export * from './reasonSelectors'
export * from './userConfigurationSelectors'

export const isFetchingConfiguration = ({ configuration }: RootState) => configuration.isFetchingConfiguration
export const isConfigurationOutdated = ({ configuration }: RootState) => configuration.isOutdated
export const getGlobalConfiguration = ({ configuration }: RootState) => configuration.globalConfiguration
export const getMapConfiguration = ({ configuration }: RootState) => configuration.mapConfiguration
const getDeliverySkuAvailability = ({ configuration }: RootState) => configuration.deliverySkuAvailability

/** The company in the chat. */
export const getCompanyId = (state: RootState) => getGlobalConfiguration(state).authConfigId
export const getAllowChatBetweenDrivers = (state: RootState) =>
  getGlobalConfiguration(state).allowChatBetweenDrivers

const NO_ALIAS: Partial<SizeAliasRecord> = {}
/** The units where a record names none of its own. */
export const getGlobalConfigSizeAliases = createSelector(
  [getGlobalConfiguration],
  ({
    size1AliasConfig,
    size2AliasConfig,
    size3AliasConfig,
  }): Readonly<Record<SizeSlot, Partial<SizeAliasRecord>>> => ({
    1: size1AliasConfig ?? NO_ALIAS,
    2: size2AliasConfig ?? NO_ALIAS,
    3: size3AliasConfig ?? NO_ALIAS,
  }),
)

export const getNodeHostname = ({ configuration }: RootState) => configuration.nodeConfiguration.hostname
export const getNodePort = ({ configuration }: RootState) => configuration.nodeConfiguration.port
export const getNodeProtocol = ({ configuration }: RootState) => configuration.nodeConfiguration.protocol

const availability = fieldsOf(getDeliverySkuAvailability, {
  allowCancelledReturned: true,
  allowRouteChildSku: false,
  allowAdditionalMaterial: undefined,
})
export const getAllowCanceledReturned = availability('allowCancelledReturned')
export const getAllowRouteChildSku = availability('allowRouteChildSku')
export const getAllowAdditionalMaterial = availability('allowAdditionalMaterial')
