import type { TextKey } from '../../i18n/messages'
import { createReducer, on, replaceOn } from '../../store/reducer'
import {
  API_CALL_ENDED,
  API_CALL_REQUESTED,
  GPS_OFF,
  GPS_ON,
  NETWORK_OFF,
  NETWORK_ON,
  SERVER_OFF,
  SERVER_ON,
} from './actions'
import { LOADING_RESOURCES_BY_CALLNAME } from './loadingTexts'

interface ConnectivityState {
  /** Call names of the calls for which the driver waits, by the id of the call. */
  readonly pendingRequests: Readonly<Record<string, string>>
  readonly isNetworkOn: boolean
  readonly isServerOn: boolean
  readonly isGPSOn: boolean
  /** Whether network and server were both on before one of them changed. */
  readonly wasConnected?: boolean
  /** Key of the text that says what the driver waits for. */
  readonly loadingTextResource?: TextKey | ''
}

const initialState: ConnectivityState = {
  pendingRequests: {},
  isNetworkOn: true,
  isServerOn: true,
  isGPSOn: true,
}

const change =
  (field: 'isNetworkOn' | 'isServerOn', value: boolean) =>
  (state: ConnectivityState): ConnectivityState => ({
    ...state,
    wasConnected: state.isNetworkOn && state.isServerOn,
    [field]: value,
  })

export const reducer = createReducer<ConnectivityState>(
  initialState,
  replaceOn(NETWORK_ON, change('isNetworkOn', true)),
  replaceOn(NETWORK_OFF, change('isNetworkOn', false)),
  replaceOn(SERVER_ON, change('isServerOn', true)),
  replaceOn(SERVER_OFF, change('isServerOn', false)),
  on(GPS_ON, draft => {
    draft.isGPSOn = true
  }),
  on(GPS_OFF, draft => {
    draft.isGPSOn = false
  }),
  on(API_CALL_REQUESTED, (draft, { id, callName, args }) => {
    draft.loadingTextResource = LOADING_RESOURCES_BY_CALLNAME[callName] ?? draft.loadingTextResource
    if (!args.ignoreLoadingFeedback) draft.pendingRequests[id] = callName
  }),
  on(API_CALL_ENDED, (draft, { id }) => {
    delete draft.pendingRequests[id]
  }),
)

/** Every start finds out anew what can be reached. */
export const toStored = false

declare module '../../store/state' {
  interface RootState {
    readonly connectivity: ReturnType<typeof reducer>
  }
}
