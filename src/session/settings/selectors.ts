import type { RootState } from '../../store/state'

export const getSettings = ({ settings }: RootState) => settings
export const getServer = ({ settings }: RootState) => settings.server
export const getPhone = ({ settings }: RootState) => settings.phone ?? null
export const getBanner = ({ settings }: RootState) => settings.banner
export const hasServerChanged = ({ settings }: RootState) => settings.hasServerChanged ?? false
export const hasValidServerAddress = (state: RootState) => !['', 'https://'].includes(getServer(state))
