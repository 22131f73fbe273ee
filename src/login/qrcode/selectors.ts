import type { RootState } from '../../store/state'

export const getQRCodeData = ({ qrcode }: RootState) => qrcode
export const getLogin = ({ qrcode }: RootState) => qrcode.login
export const getPassword = ({ qrcode }: RootState) => qrcode.password
export const getEquipment = ({ qrcode }: RootState) => qrcode.equipment
/** Something waits for a form that will be submitted by itself. */
export const isLoading = ({ qrcode: { auto, server, password, equipment } }: RootState) =>
  Boolean(auto && (server || password || equipment))
