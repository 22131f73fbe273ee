/** "addConsigneePopup" gives "ADD_CONSIGNEE_POPUP". */
export const toUpperSnakeCase = (name: string): string =>
  name.replace(/([a-z0-9])([A-Z])/g, '$1_$2').toUpperCase()
