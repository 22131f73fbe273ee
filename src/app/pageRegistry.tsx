/*
 * Maps each page name to the component that draws it, and lets pages be fetched ahead of the
 * moment they're shown. An entry hands deferPage a function with a dynamic import, so a page's
 * code is asked for by its own load and not by the imports of this module. loadPage fetches a
 * single page by name, while loadFirstPages fetches a fixed set in one go. The keys are what the
 * rest of the app navigates by and may differ from the component behind them:
 * StopArrivalDetailsPage, for one, is drawn by StopPage, and LoanContainerPage by
 * LoanPackagingPage.
 */
import type { ComponentType } from 'react'
import type { reasonSelectionPages } from '../configuration/ReasonSelectionPage'
import { type Deferred, deferPage } from '../frame/defer'
import type { PageName } from '../ui/pages'

/**
 * Ten pages share the module ReasonSelectionPage, and this picks one of them out of its
 * reasonSelectionPages: deferReasons('HosTypeSelectionPage') imports the module and takes the
 * entry of that name. The module system evaluates it once, however many of the ten are opened. At
 * the top it's imported as a type only, which leaves nothing at runtime; an ordinary import there
 * would pull the whole module in at the start. As name must be a key of that object, a misspelled
 * page fails the type check instead of drawing nothing.
 */
const deferReasons = (name: keyof typeof reasonSelectionPages) =>
  deferPage(async () => (await import('../configuration/ReasonSelectionPage')).reasonSelectionPages[name])

/** What draws each page. */
export const pageRegistry = {
  AddAdditionalMaterialPage: deferPage(
    async () => (await import('../orders/pages/AddAdditionalMaterialPage')).AddAdditionalMaterialPage,
  ),
  AddHelperPage: deferPage(async () => (await import('../helpers/pages/AddHelperPage')).AddHelperPage),
  AddLocationPage: deferPage(async () => (await import('../places/AddLocationPage')).AddLocationPage),
  AddOrderPage: deferPage(async () => (await import('../orders/pages/AddOrderPage')).AddOrderPage),
  AddStopPage: deferPage(async () => (await import('../workflow/pages/newStop/AddStopPage')).AddStopPage),
  BulkArrivalPage: deferPage(
    async () => (await import('../workflow/pages/stopList/BulkArrivalPage')).BulkArrivalPage,
  ),
  CanceledProductsPage: deferPage(
    async () => (await import('../stopService/pages/items/ProductListPages')).CanceledProductsPage,
  ),
  ChangePasswordPage: deferPage(
    async () => (await import('../login/pages/ChangePasswordPage')).ChangePasswordPage,
  ),
  DeliveredProductsPage: deferPage(
    async () => (await import('../stopService/pages/items/ProductListPages')).DeliveredProductsPage,
  ),
  DocumentReportPreviewPage: deferPage(
    async () => (await import('../documents/report/DocumentReportPreviewPage')).DocumentReportPreviewPage,
  ),
  EditItemDetailsPage: deferPage(
    async () => (await import('../stopService/pages/items/EditItemDetailsPage')).EditItemDetailsPage,
  ),
  EquipmentSelectionPage: deferPage(
    async () => (await import('../workflow/pages/choose/EquipmentSelectionPage')).EquipmentSelectionPage,
  ),
  FeedbackPage: deferPage(
    async () => (await import('../stopService/pages/signature/FeedbackPage')).FeedbackPage,
  ),
  FinancialSummaryPage: deferPage(
    async () => (await import('../workflow/pages/FinancialSummaryPage')).FinancialSummaryPage,
  ),
  ForgotPasswordPage: deferPage(
    async () => (await import('../login/pages/ForgotPasswordPage')).ForgotPasswordPage,
  ),
  HelpersListPage: deferPage(async () => (await import('../helpers/pages/HelpersListPage')).HelpersListPage),
  HosSummaryPage: deferPage(async () => (await import('../hours/reports/HosSummaryPage')).HosSummaryPage),
  LeavingDCPage: deferPage(async () => (await import('../workflow/pages/LeavingDCPage')).LeavingDCPage),
  LoanContainerPage: deferPage(
    async () => (await import('../stock/loans/LoanPackagingPage')).LoanPackagingPage,
  ),
  LoginPage: deferPage(async () => (await import('../login/pages/LoginPage')).LoginPage),
  MileageReportPage: deferPage(
    async () => (await import('../hours/reports/MileageReportPage')).MileageReportPage,
  ),
  MultiplePaymentMethodsPage: deferPage(
    async () => (await import('../payments/MultiplePaymentMethodsPage')).MultiplePaymentMethodsPage,
  ),
  OnBoardingPage: deferPage(async () => (await import('../login/onboarding/OnBoardingPage')).OnBoardingPage),
  PhotoAlbumPage: deferPage(async () => (await import('../plugins/camera/PhotoAlbumPage')).PhotoAlbumPage),
  PickupProductsPage: deferPage(
    async () => (await import('../orders/pages/PickupProductsPage')).PickupProductsPage,
  ),
  PrintPreviewPage: deferPage(
    async () => (await import('../documents/printing/PrintPreviewPage')).PrintPreviewPage,
  ),
  PrintStockPreviewPage: deferPage(
    async () => (await import('../documents/stock/PrintStockPreviewPage')).PrintStockPreviewPage,
  ),
  PrivacyPolicyPage: deferPage(
    async () => (await import('../login/pages/PrivacyPolicyPage')).PrivacyPolicyPage,
  ),
  ProductListToCollectPage: deferPage(
    async () => (await import('../orders/pages/ProductListToCollectPage')).ProductListToCollectPage,
  ),
  ProductUnloadPage: deferPage(
    async () => (await import('../stopService/pages/items/ProductListPages')).ProductUnloadPage,
  ),
  ReorderStopsPage: deferPage(
    async () => (await import('../workflow/pages/stopList/ReorderStopsPage')).ReorderStopsPage,
  ),
  RouteAtAGlancePage: deferPage(
    async () => (await import('../workflow/pages/atAGlance/RouteAtAGlancePage')).RouteAtAGlancePage,
  ),
  RouteLoadPage: deferPage(
    async () => (await import('../workflow/pages/choose/RouteLoadPage')).RouteLoadPage,
  ),
  RouteSelectionPage: deferPage(
    async () => (await import('../workflow/pages/choose/RouteSelectionPage')).RouteSelectionPage,
  ),
  SelfBillingPage: deferPage(
    async () => (await import('../documents/selfBilling/SelfBillingPage')).SelfBillingPage,
  ),
  SelfBillingPrinterPage: deferPage(
    async () => (await import('../documents/selfBilling/SelfBillingPrinterPage')).SelfBillingPrinterPage,
  ),
  SelfBillingSummaryPage: deferPage(
    async () => (await import('../documents/selfBilling/SelfBillingSummaryPage')).SelfBillingSummaryPage,
  ),
  SettingsPage: deferPage(async () => (await import('../login/pages/SettingsPage')).SettingsPage),
  StockPage: deferPage(async () => (await import('../stock/StockPage')).StockPage),
  StopArrivalDetailsPage: deferPage(async () => (await import('./atStop/StopPage')).StopPage),
  StopArrivalItemDetailsPage: deferPage(async () => (await import('./atStop/DeliveryPage')).DeliveryPage),
  StopDirectionsPage: deferPage(
    async () => (await import('../workflow/pages/map/StopDirectionsPage')).StopDirectionsPage,
  ),
  StopListPage: deferPage(async () => (await import('../workflow/pages/stopList/StopListPage')).StopListPage),
  StopTypeSelectionPage: deferPage(
    async () => (await import('../workflow/pages/newStop/StopTypeSelectionPage')).StopTypeSelectionPage,
  ),
  SurveyListPage: deferPage(async () => (await import('../survey/pages/SurveyListPage')).SurveyListPage),
  SurveyPage: deferPage(async () => (await import('../survey/pages/SurveyPage')).SurveyPage),
  TransportSelectionPage: deferPage(
    async () => (await import('../workflow/pages/choose/TransportSelectionPage')).TransportSelectionPage,
  ),
  CanceledReasonSelectionPage: deferReasons('CanceledReasonSelectionPage'),
  DeliveryReasonsSelectionPage: deferReasons('DeliveryReasonsSelectionPage'),
  HosTypeSelectionPage: deferReasons('HosTypeSelectionPage'),
  OrderNotDeliveredReasonSelectionPage: deferReasons('OrderNotDeliveredReasonSelectionPage'),
  PickupReasonsSelectionPage: deferReasons('PickupReasonsSelectionPage'),
  RedeliveryReasonSelectionPage: deferReasons('RedeliveryReasonSelectionPage'),
  RouteDelayReasonSelectionPage: deferReasons('RouteDelayReasonSelectionPage'),
  SignatureReasonsSelectionPage: deferReasons('SignatureReasonsSelectionPage'),
  StopDelayReasonSelectionPage: deferReasons('StopDelayReasonSelectionPage'),
  UndeliverableReasonSelectionPage: deferReasons('UndeliverableReasonSelectionPage'),
} satisfies Record<PageName, ComponentType>

/** Where a driver is most of the day: loaded as soon as the app has nothing else to do. */
const FIRST_PAGES = [
  'SettingsPage',
  'LoginPage',
  'OnBoardingPage',
  'RouteLoadPage',
  'RouteAtAGlancePage',
  'StopListPage',
  'StopArrivalDetailsPage',
  'StopArrivalItemDetailsPage',
  'FinancialSummaryPage',
] as const satisfies readonly PageName[]

/**
 * Starts ten loads side by side: the dialogs and the nine pages of FIRST_PAGES. It doesn't wait
 * for a quiet moment itself, so the caller chooses when to call it. Promise.all rejects with the
 * first load that fails, though the others run on, and the caller has to deal with that rejection.
 * load() is called here without the check that loadPage makes, so a page may stand in FIRST_PAGES
 * only while its entry in the registry is a deferred one.
 */
export const loadFirstPages = () =>
  Promise.all([import('./dialogsOfTheDay'), ...FIRST_PAGES.map(name => pageRegistry[name].load())])

/** Makes sure that a page can be shown at once. */
export async function loadPage(name: PageName): Promise<void> {
  // The wider type is deliberate. The registry is checked with "satisfies", which keeps the exact
  // type of each entry and would also accept a plain component. Seen as ComponentType | Deferred,
  // an entry of either kind can be handled below, and a page may change from deferred to plain
  // without a change here.
  const page: ComponentType | Deferred = pageRegistry[name]
  // A plain component has no load and counts as ready at once. When a load fails, the rejection
  // goes on to the caller, which decides whether it matters; loadOpenPage, for one, ignores it.
  if ('load' in page) await page.load()
}
