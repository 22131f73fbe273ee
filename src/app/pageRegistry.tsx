import type { ComponentType } from 'react'
import { reasonSelectionPages } from '../configuration/ReasonSelectionPage'
import { LoginPage } from '../session/pages/LoginPage'
import { SettingsPage } from '../session/pages/SettingsPage'
import { FinancialSummaryPage } from '../workflow/pages/FinancialSummaryPage'
import { RouteAtAGlancePage } from '../workflow/pages/RouteAtAGlancePage'
import { StopListPage } from '../workflow/pages/StopListPage'
import { RouteLoadPage } from '../workflow/RouteLoadPage'
import { ComingPage } from './frame/ComingPage'
import { deferPage } from './frame/deferPage'
import { OnBoardingPage } from './onboarding/OnBoardingPage'
import type { PageName } from './pages'

/**
 * What draws each page. The first ones are there from the start, the others are loaded when they're first shown:
 * `AddStopPage: deferPage(async () => (await import('../workflow/AddStopPage')).AddStopPage)`.
 */
export const pageRegistry = {
  ...reasonSelectionPages,
  AddAdditionalMaterialPage: ComingPage,
  AddHelperPage: ComingPage,
  AddLocationPage: ComingPage,
  AddOrderPage: ComingPage,
  AddStopPage: ComingPage,
  BulkArrivalPage: ComingPage,
  CanceledProductsPage: deferPage(
    async () => (await import('../stopService/pages/ProductListPages')).CanceledProductsPage,
  ),
  ChangePasswordPage: deferPage(
    async () => (await import('../session/pages/ChangePasswordPage')).ChangePasswordPage,
  ),
  DeliveredProductsPage: deferPage(
    async () => (await import('../stopService/pages/ProductListPages')).DeliveredProductsPage,
  ),
  DocumentReportPreviewPage: ComingPage,
  EditItemDetailsPage: deferPage(
    async () => (await import('../stopService/pages/EditItemDetailsPage')).EditItemDetailsPage,
  ),
  EquipmentSelectionPage: deferPage(
    async () => (await import('../workflow/pages/EquipmentSelectionPage')).EquipmentSelectionPage,
  ),
  FeedbackPage: ComingPage,
  FinancialSummaryPage,
  ForgotPasswordPage: deferPage(
    async () => (await import('../session/pages/ForgotPasswordPage')).ForgotPasswordPage,
  ),
  HelpersListPage: ComingPage,
  HosSummaryPage: ComingPage,
  LeavingDCPage: deferPage(async () => (await import('../workflow/pages/LeavingDCPage')).LeavingDCPage),
  LoanContainerPage: ComingPage,
  LoginPage,
  MileageReportPage: ComingPage,
  MultiplePaymentMethodsPage: ComingPage,
  OnBoardingPage,
  PhotoAlbumPage: ComingPage,
  PickupProductsPage: ComingPage,
  PrintPreviewPage: ComingPage,
  PrintStockPreviewPage: ComingPage,
  PrivacyPolicyPage: deferPage(
    async () => (await import('../session/pages/PrivacyPolicyPage')).PrivacyPolicyPage,
  ),
  ProductListToCollectPage: ComingPage,
  ProductUnloadPage: deferPage(
    async () => (await import('../stopService/pages/ProductListPages')).ProductUnloadPage,
  ),
  ReorderStopsPage: ComingPage,
  RouteAtAGlancePage,
  RouteLoadPage,
  RouteSelectionPage: deferPage(
    async () => (await import('../workflow/pages/RouteSelectionPage')).RouteSelectionPage,
  ),
  SelfBillingPage: ComingPage,
  SelfBillingPrinterPage: ComingPage,
  SelfBillingSummaryPage: ComingPage,
  SettingsPage,
  StockPage: ComingPage,
  StopArrivalDetailsPage: deferPage(
    async () => (await import('../stopService/pages/StopArrivalDetailsPage')).StopArrivalDetailsPage,
  ),
  StopArrivalItemDetailsPage: deferPage(
    async () => (await import('../stopService/pages/StopArrivalItemDetailsPage')).StopArrivalItemDetailsPage,
  ),
  StopDirectionsPage: deferPage(
    async () => (await import('../workflow/pages/StopDirectionsPage')).StopDirectionsPage,
  ),
  StopListPage,
  StopTypeSelectionPage: ComingPage,
  SurveyListPage: ComingPage,
  SurveyPage: ComingPage,
  TransportSelectionPage: deferPage(
    async () => (await import('../workflow/pages/TransportSelectionPage')).TransportSelectionPage,
  ),
} satisfies Record<PageName, ComponentType>
