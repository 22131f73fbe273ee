import { createPlainActions } from '../../fragments/plainActions'
import type { Id } from '../records'

const define = createPlainActions('transport')

export const [CHANGED_TRANSPORT_FILTER, filterTransports] = define(
  'CHANGED_TRANSPORT_FILTER',
  (text: string) => text,
)
export const [TRANSPORT_SELECTION_CHANGED, changeTransportSelection] = define(
  'TRANSPORT_SELECTION_CHANGED',
  (routeId: Id, transportId: Id, selection: boolean) => ({ routeId, transportId, selection }),
)
