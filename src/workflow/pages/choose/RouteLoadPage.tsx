import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCurrentLocation from '@tabler/icons-react/icons/IconCurrentLocation'
import IconRoute from '@tabler/icons-react/icons/IconRoute'
import IconTruck from '@tabler/icons-react/icons/IconTruck'
import { useEffect } from 'react'
import { useForm } from 'react-hook-form'
import { useIntl } from 'react-intl'
import { isGPSOn } from '../../../calls/connectivity/selectors'
import { requestPluginCall } from '../../../calls/phone/actions'
import { CRITERIA_ROUTE } from '../../../configuration/constants'
import { getRouteListCriteria } from '../../../configuration/selectors'
import { getActiveEquipmentKey, getEquipmentKey } from '../../../equipment/selectors'
import { ActionButton } from '../../../frame/ActionButton'
import { BarButton } from '../../../frame/BarButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Form } from '../../../kit/Form'
import { ACTION_BUTTON_LONG_DEBOUNCE_MS } from '../../../kit/secondTap'
import { TextField } from '../../../kit/TextField'
import { type FormHandle, useFormHandle } from '../../../kit/useFormHandle'
import { formAsyncValidation } from '../../../login/form/actions'
import { equipmentFieldCheck, requiredField } from '../../../login/form/fieldChecks'
import { FormError } from '../../../login/pages/FormError'
import { ScanField } from '../../../login/pages/ScanField'
import { useField } from '../../../login/pages/useField'
import { useHandOver } from '../../../login/pages/useHandOver'
import { useKnownValue } from '../../../login/pages/useKnownValue'
import { tryToContinueLoading } from '../../../login/qrcode/actions'
import * as qrcode from '../../../login/qrcode/selectors'
import { GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION } from '../../../platform/phone/calls'
import { COMPLETED, NOT_STARTED } from '../../../route/routeStatus'
import { announceTrailview, READ_GPS_ROUTE_ORIGIN, submitEquipmentLoad } from '../../../routeView/actions'
import { getActiveRouteView, isFetchingRouteViews, isRoutesNotFound } from '../../../routeView/selectors'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import type { Now, RootState } from '../../../store/state'
import { submitRouteLoad } from '../../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../../ui/notification/actions'
import { canBuildRoute } from '../../load/trailview'

/** What the driver's tap is for, once the truck is found: a route under way that has none gets this one. */
export const submitTruck =
  (routeKey: string) =>
  ({ state }: Now) => {
    const { route, primaryEquipment } = getActiveRouteView(state) ?? {}
    const isUnderWay = route?.status && route.status !== NOT_STARTED && route.status !== COMPLETED
    return isUnderWay && !primaryEquipment ? submitEquipmentLoad() : submitRouteLoad(routeKey)
  }

const findEquipment = (form: FormHandle, equipment: string, next: Sendable = []) =>
  formAsyncValidation(equipmentFieldCheck({ form, equipment, afterSuccessAsyncValidation: next }))

/** The route must not get the truck of an earlier search. */
const buildRouteFromGps =
  (form: FormHandle, equipment: string) =>
  ({ state }: Now) =>
    isGPSOn(state)
      ? findEquipment(form, equipment, announceTrailview())
      : notice('driver.integration.error.no.position.found', NOTIFICATION_TYPE_ERROR)

/** A route that was found by itself has begun already: then the page asks for nothing but the truck. */
const hasRouteBegun = (state: RootState) => {
  const { route } = getActiveRouteView(state) ?? {}
  return route !== undefined && route.status !== NOT_STARTED
}

export const mustNameRoute = (state: RootState) =>
  getRouteListCriteria(state) === CRITERIA_ROUTE && !hasRouteBegun(state)

/** Where the day begins: which truck, and which route where routes have to be named. */
export const RouteLoadPage = bind(
  {
    equipment: (state: RootState) =>
      getActiveEquipmentKey(state) || getEquipmentKey(state) || qrcode.getEquipment(state) || '',
    mustNameRoute,
    hasRouteBegun,
    canBuildRoute,
    isRoutesNotFound,
    isFetchingRouteViews,
  },
  {
    findEquipment,
    submit: (form: FormHandle, equipment: string, route: string) =>
      findEquipment(form, equipment, submitTruck(route)),
    readOrigin: () => requestPluginCall(GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION, {}, READ_GPS_ROUTE_ORIGIN),
    buildRouteFromGps,
    tryToContinueLoading,
  },
)(props => {
  const { mustNameRoute, hasRouteBegun, canBuildRoute, isFetchingRouteViews, readOrigin } = props
  const { formatMessage } = useIntl()
  const form = useForm({ defaultValues: { route: '', equipment: props.equipment }, mode: 'all' })
  const handle: FormHandle = useFormHandle(form, ({ equipment, route }) =>
    props.submit(handle, equipment.trim(), mustNameRoute ? route.trim() : ''),
  )
  useKnownValue(form, 'equipment', props.equipment)
  useHandOver(handle, props.tryToContinueLoading)
  useEffect(() => {
    if (canBuildRoute) readOrigin()
  }, [canBuildRoute, readOrigin])

  const [route, equipment] = form.watch(['route', 'equipment']).map(key => key.trim())
  const isIncomplete = !equipment || (mustNameRoute && !route)
  const title = formatMessage({
    id: hasRouteBegun ? 'driver.equipment.selection' : 'menu.load.route',
  })
  const equipmentField = useField(form, 'equipment', requiredField)
  const routeField = useField(form, 'route', value => (mustNameRoute ? requiredField(value) : undefined))
  return (
    <PageWithToolbars
      title={title}
      bottomBarItemsCenter={
        canBuildRoute &&
        equipment &&
        !hasRouteBegun && (
          <BarButton
            id="RouteLoadPage-trailview"
            label={formatMessage({ id: 'trailview.trailview.title' })}
            icon={<IconCurrentLocation />}
            debounceMs={ACTION_BUTTON_LONG_DEBOUNCE_MS}
            onTap={() => props.buildRouteFromGps(handle, equipment)}
          />
        )
      }
      bottomBarItemsRight={
        <ActionButton
          id="loadRoute"
          label={title}
          icon={<IconCheck />}
          isDisabled={isIncomplete && !hasRouteBegun}
          action={handle.submit}
          explain={handle.submit}
        />
      }
    >
      <Form onSubmit={handle.submit}>
        {mustNameRoute && (
          <TextField
            {...routeField}
            label={formatMessage({ id: 'loader.route' })}
            icon={<IconRoute />}
            autoComplete="off"
            autoCapitalize="characters"
            enterKeyHint="next"
            readOnly={isFetchingRouteViews}
          />
        )}
        <ScanField
          {...equipmentField}
          form={handle}
          scannedAs="equipment"
          label={formatMessage({ id: 'equipment.login' })}
          placeholder={formatMessage({ id: 'equipment.hint.login' })}
          icon={<IconTruck />}
          autoCapitalize="characters"
          enterKeyHint="go"
          readOnly={isFetchingRouteViews}
          onBlur={({ relatedTarget }) => {
            equipmentField.onBlur()
            // The buttons look for it themselves.
            if (canBuildRoute && equipment && !(relatedTarget instanceof HTMLButtonElement)) {
              props.findEquipment(handle, equipment)
            }
          }}
        />
        <FormError textKey={props.isRoutesNotFound ? 'loader.routes.not.found' : undefined} />
      </Form>
    </PageWithToolbars>
  )
})
