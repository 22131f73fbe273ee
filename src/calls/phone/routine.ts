import {
  CLIPBOARD,
  CLIPBOARD_COPY_TEXT_FUNCTION,
  DEVICE,
  GPS,
  IMEI,
  NETWORK,
  PUSH_NOTIFICATION_MANAGER_REGISTER,
  VL_INTEGRATION,
} from '../../platform/phone/calls'
import type { PhoneFailure } from '../../platform/phone/phone'
import type { Action } from '../../store/action'
import { call, read, send } from '../../store/effects'
import type { Flow } from '../../store/steps'
import { every, latest, type Routine } from '../../store/watch'
import * as ui from '../../ui/actions'
import {
  NOTIFICATION_SPEC_PLUGIN_ERROR,
  NOTIFICATION_TYPE_ERROR,
  notice,
  requestNotification,
} from '../../ui/notification/actions'
import { services } from '../services'
import {
  COPY_TEXT_CLIPBOARD,
  GET_ACCURATE_POSITION,
  PLUGIN_CALL_REQUESTED,
  type PluginCall,
  requestPluginCall,
} from './actions'
import { isIOS } from './selectors'

/** Services that many phones lack, and whose failures the driver can't mend. */
const SILENT_SERVICES: ReadonlySet<string> = new Set([DEVICE, NETWORK, IMEI, VL_INTEGRATION])

function* runPluginCall({ payload }: Action<PluginCall>) {
  yield* send({ type: payload.actions.REQUESTED, payload: { args: payload.args } })
  return yield* performPluginCall(payload)
}

/** Gives back the answer, on the set of the call. */
export function* performPluginCall(request: PluginCall): Flow<Action> {
  const { pluginName, functionName, args, actions } = request
  const { phone } = yield* services()
  const result = yield* call(() => phone.call(pluginName, functionName as never, args as never))
  switch (result.status) {
    case 'succeeded':
      return { type: actions.SUCCEEDED, payload: { args, functionName, data: result.data } }
    case 'cancelled':
      return { type: actions.CANCELLED, payload: { args, functionName } }
    case 'failed':
      // A phone without a position is registered without one.
      if (actions.FAILED === GET_ACCURATE_POSITION.FAILED)
        return { type: actions.CANCELLED, payload: { args, functionName } }
      yield* reportFailure(request, result.error)
      return { type: actions.FAILED, payload: { args, functionName, error: result.error } }
  }
}

function* reportFailure({ pluginName, functionName, actions }: PluginCall, { message }: PhoneFailure) {
  const { build, reports } = yield* services()
  if (build.mode !== 'production' || (yield* read(isIOS))) return
  reports.reportError({ error: new Error(message), pluginName, functionName })
  if (SILENT_SERVICES.has(pluginName) || functionName === PUSH_NOTIFICATION_MANAGER_REGISTER) return
  if (pluginName === GPS) return yield* send(notice('plugin.noPosition', NOTIFICATION_TYPE_ERROR))
  const operation = actions.FAILED.split('/').at(-1) ?? ''
  yield* send(
    requestNotification(
      { spec: NOTIFICATION_SPEC_PLUGIN_ERROR, props: { pluginName, functionName, operation } },
      NOTIFICATION_TYPE_ERROR,
    ),
  )
}

export const pluginsRoutine = [
  every(PLUGIN_CALL_REQUESTED, runPluginCall),
  latest(ui.COPY_TEXT_CLIPBOARD, ({ payload: { text } }) =>
    requestPluginCall(CLIPBOARD, CLIPBOARD_COPY_TEXT_FUNCTION, text, COPY_TEXT_CLIPBOARD),
  ),
] satisfies Routine
