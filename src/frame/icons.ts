import IconBottle from '@tabler/icons-react/icons/IconBottle'
import IconBuildingStore from '@tabler/icons-react/icons/IconBuildingStore'
import IconBuildingWarehouse from '@tabler/icons-react/icons/IconBuildingWarehouse'
import IconCalendarTime from '@tabler/icons-react/icons/IconCalendarTime'
import IconCamera from '@tabler/icons-react/icons/IconCamera'
import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconCircleCheck from '@tabler/icons-react/icons/IconCircleCheck'
import IconClockPlay from '@tabler/icons-react/icons/IconClockPlay'
import IconClockStop from '@tabler/icons-react/icons/IconClockStop'
import IconCoffee from '@tabler/icons-react/icons/IconCoffee'
import IconDots from '@tabler/icons-react/icons/IconDots'
import IconFileInvoice from '@tabler/icons-react/icons/IconFileInvoice'
import IconGauge from '@tabler/icons-react/icons/IconGauge'
import IconHourglass from '@tabler/icons-react/icons/IconHourglass'
import IconKey from '@tabler/icons-react/icons/IconKey'
import IconLogout from '@tabler/icons-react/icons/IconLogout'
import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import IconMapPinCancel from '@tabler/icons-react/icons/IconMapPinCancel'
import IconMapPinCheck from '@tabler/icons-react/icons/IconMapPinCheck'
import IconMapPinOff from '@tabler/icons-react/icons/IconMapPinOff'
import IconMapPinPlus from '@tabler/icons-react/icons/IconMapPinPlus'
import IconMapPins from '@tabler/icons-react/icons/IconMapPins'
import IconMapPinX from '@tabler/icons-react/icons/IconMapPinX'
import IconMessage from '@tabler/icons-react/icons/IconMessage'
import IconNavigation from '@tabler/icons-react/icons/IconNavigation'
import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import IconPackageOff from '@tabler/icons-react/icons/IconPackageOff'
import IconPackages from '@tabler/icons-react/icons/IconPackages'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import IconRoad from '@tabler/icons-react/icons/IconRoad'
import IconRoute from '@tabler/icons-react/icons/IconRoute'
import IconSettings from '@tabler/icons-react/icons/IconSettings'
import IconShoppingCartPlus from '@tabler/icons-react/icons/IconShoppingCartPlus'
import IconSteeringWheel from '@tabler/icons-react/icons/IconSteeringWheel'
import IconToolsKitchen2 from '@tabler/icons-react/icons/IconToolsKitchen2'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import IconTruckLoading from '@tabler/icons-react/icons/IconTruckLoading'
import IconTruckReturn from '@tabler/icons-react/icons/IconTruckReturn'
import IconUsers from '@tabler/icons-react/icons/IconUsers'

/**
 * The pictures of the frame and the tour, by the names that the company's own icon font has for them. Other pages
 * import what they need where they need it.
 */
export const icons = {
  'vl-add-stop': IconMapPinPlus,
  'vl-addLocation': IconBuildingStore,
  'vl-arrive-box-enabled': IconMapPinCheck,
  'vl-bill': IconFileInvoice,
  'vl-box-white': IconShoppingCartPlus,
  'vl-bulk-arrival': IconMapPins,
  'vl-camera': IconCamera,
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
  'vl-forklift-boxes': IconTruckLoading,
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
