import IconBottle from '@tabler/icons-react/dist/esm/icons/IconBottle.mjs'
import IconBuildingStore from '@tabler/icons-react/dist/esm/icons/IconBuildingStore.mjs'
import IconBuildingWarehouse from '@tabler/icons-react/dist/esm/icons/IconBuildingWarehouse.mjs'
import IconCalendarTime from '@tabler/icons-react/dist/esm/icons/IconCalendarTime.mjs'
import IconCheck from '@tabler/icons-react/dist/esm/icons/IconCheck.mjs'
import IconCircleCheck from '@tabler/icons-react/dist/esm/icons/IconCircleCheck.mjs'
import IconClockPlay from '@tabler/icons-react/dist/esm/icons/IconClockPlay.mjs'
import IconClockStop from '@tabler/icons-react/dist/esm/icons/IconClockStop.mjs'
import IconCoffee from '@tabler/icons-react/dist/esm/icons/IconCoffee.mjs'
import IconDots from '@tabler/icons-react/dist/esm/icons/IconDots.mjs'
import IconGauge from '@tabler/icons-react/dist/esm/icons/IconGauge.mjs'
import IconHourglass from '@tabler/icons-react/dist/esm/icons/IconHourglass.mjs'
import IconKey from '@tabler/icons-react/dist/esm/icons/IconKey.mjs'
import IconLogout from '@tabler/icons-react/dist/esm/icons/IconLogout.mjs'
import IconMapPin from '@tabler/icons-react/dist/esm/icons/IconMapPin.mjs'
import IconMapPinCancel from '@tabler/icons-react/dist/esm/icons/IconMapPinCancel.mjs'
import IconMapPinCheck from '@tabler/icons-react/dist/esm/icons/IconMapPinCheck.mjs'
import IconMapPinOff from '@tabler/icons-react/dist/esm/icons/IconMapPinOff.mjs'
import IconMapPinPlus from '@tabler/icons-react/dist/esm/icons/IconMapPinPlus.mjs'
import IconMapPins from '@tabler/icons-react/dist/esm/icons/IconMapPins.mjs'
import IconMapPinX from '@tabler/icons-react/dist/esm/icons/IconMapPinX.mjs'
import IconMessage from '@tabler/icons-react/dist/esm/icons/IconMessage.mjs'
import IconNavigation from '@tabler/icons-react/dist/esm/icons/IconNavigation.mjs'
import IconPackageImport from '@tabler/icons-react/dist/esm/icons/IconPackageImport.mjs'
import IconPackageOff from '@tabler/icons-react/dist/esm/icons/IconPackageOff.mjs'
import IconPackages from '@tabler/icons-react/dist/esm/icons/IconPackages.mjs'
import IconPrinter from '@tabler/icons-react/dist/esm/icons/IconPrinter.mjs'
import IconRoad from '@tabler/icons-react/dist/esm/icons/IconRoad.mjs'
import IconRoute from '@tabler/icons-react/dist/esm/icons/IconRoute.mjs'
import IconSettings from '@tabler/icons-react/dist/esm/icons/IconSettings.mjs'
import IconShoppingCartPlus from '@tabler/icons-react/dist/esm/icons/IconShoppingCartPlus.mjs'
import IconSteeringWheel from '@tabler/icons-react/dist/esm/icons/IconSteeringWheel.mjs'
import IconToolsKitchen2 from '@tabler/icons-react/dist/esm/icons/IconToolsKitchen2.mjs'
import IconTrash from '@tabler/icons-react/dist/esm/icons/IconTrash.mjs'
import IconTruckReturn from '@tabler/icons-react/dist/esm/icons/IconTruckReturn.mjs'
import IconUsers from '@tabler/icons-react/dist/esm/icons/IconUsers.mjs'

/**
 * The pictures of the frame and the tour, by the names that the company's own icon font has for them. Other pages
 * import what they need where they need it.
 */
export const icons = {
  'vl-add-stop': IconMapPinPlus,
  'vl-addLocation': IconBuildingStore,
  'vl-arrive-box-enabled': IconMapPinCheck,
  'vl-box-white': IconShoppingCartPlus,
  'vl-bulk-arrival': IconMapPins,
  'vl-cancel-all-stops': IconMapPinOff,
  'vl-cancel-selected-stop': IconMapPinCancel,
  'vl-cancel-stop': IconMapPinX,
  'vl-change_password': IconKey,
  'vl-chat': IconMessage,
  'vl-circled-checkmark': IconCircleCheck,
  'vl-clear_data': IconTrash,
  'vl-coffee': IconCoffee,
  'vl-documents': IconPrinter,
  'vl-driving': IconSteeringWheel,
  'vl-helpers': IconUsers,
  'vl-hos_summary': IconCalendarTime,
  'vl-lunch': IconToolsKitchen2,
  'vl-mileage_report': IconGauge,
  'vl-more': IconDots,
  'vl-off-duty': IconClockStop,
  'vl-on-duty': IconClockPlay,
  'vl-onboarding-submit': IconCheck,
  'vl-packaging-loan': IconBottle,
  'vl-path': IconNavigation,
  'vl-pickup-materials': IconPackageImport,
  'vl-redeliver': IconTruckReturn,
  'vl-review-route': IconRoute,
  'vl-road': IconRoad,
  'vl-setting': IconSettings,
  'vl-sidetruck': IconBuildingWarehouse,
  'vl-sign_out': IconLogout,
  'vl-stock-white': IconPackages,
  'vl-stop': IconHourglass,
  'vl-stop-pin': IconMapPin,
  'vl-undeliverable': IconPackageOff,
}
