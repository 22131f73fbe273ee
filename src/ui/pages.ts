/** Every page, by the constant that names it. A page's name is stored with the navigation stack: it never changes. */
export const pages = {
  ADD_ADDITIONAL_MATERIAL_NAVIGATION: 'AddAdditionalMaterialPage',
  ADD_HELPER_NAVIGATION: 'AddHelperPage',
  ADD_LOCATION_NAVIGATION: 'AddLocationPage',
  ADD_ORDER_NAVIGATION: 'AddOrderPage',
  ADD_STOP_NAVIGATION: 'AddStopPage',
  BULK_ARRIVAL_NAVIGATION: 'BulkArrivalPage',
  CANCELED_PRODUCTS_NAVIGATION: 'CanceledProductsPage',
  CANCELED_REASON_SELECTION_NAVIGATION: 'CanceledReasonSelectionPage',
  CHANGE_PASSWORD_NAVIGATION: 'ChangePasswordPage',
  DELIVERED_PRODUCTS_NAVIGATION: 'DeliveredProductsPage',
  DELIVERY_REASON_SELECTION_NAVIGATION: 'DeliveryReasonsSelectionPage',
  DOCUMENT_REPORT_PREVIEW_NAVIGATION: 'DocumentReportPreviewPage',
  EDIT_ITEM_DETAILS_NAVIGATION: 'EditItemDetailsPage',
  EQUIPMENT_SELECTION_NAVIGATION: 'EquipmentSelectionPage',
  FEEDBACK_NAVIGATION: 'FeedbackPage',
  FINANCIAL_SUMMARY_NAVIGATION: 'FinancialSummaryPage',
  FORGOT_PASSWORD_NAVIGATION: 'ForgotPasswordPage',
  HELPERS_LIST_NAVIGATION: 'HelpersListPage',
  HOS_SUMMARY_NAVIGATION: 'HosSummaryPage',
  HOS_TYPE_SELECTION_NAVIGATION: 'HosTypeSelectionPage',
  LEAVING_DC_NAVIGATION: 'LeavingDCPage',
  LOAN_PACKAGING_NAVIGATION: 'LoanContainerPage',
  LOGIN_NAVIGATION: 'LoginPage',
  MILEAGE_REPORT_NAVIGATION: 'MileageReportPage',
  MULTIPLE_PAYMENT_METHODS_NAVIGATION: 'MultiplePaymentMethodsPage',
  ONBOARDING_NAVIGATION: 'OnBoardingPage',
  ORDER_NOT_DELIVERED_REASON_SELECTION_NAVIGATION: 'OrderNotDeliveredReasonSelectionPage',
  PHOTO_ALBUM_NAVIGATION: 'PhotoAlbumPage',
  PICKUP_PRODUCTS_NAVIGATION: 'PickupProductsPage',
  PICKUP_REASON_SELECTION_NAVIGATION: 'PickupReasonsSelectionPage',
  PRINT_PREVIEW_NAVIGATION: 'PrintPreviewPage',
  PRINT_STOCK_PREVIEW_NAVIGATION: 'PrintStockPreviewPage',
  PRIVACY_POLICY_NAVIGATION: 'PrivacyPolicyPage',
  PRODUCT_LIST_TO_COLLECT_NAVIGATION: 'ProductListToCollectPage',
  PRODUCT_UNLOAD_NAVIGATION: 'ProductUnloadPage',
  REDELIVERY_REASON_SELECTION_NAVIGATION: 'RedeliveryReasonSelectionPage',
  REORDER_STOPS_NAVIGATION: 'ReorderStopsPage',
  ROUTE_AT_A_GLANCE_NAVIGATION: 'RouteAtAGlancePage',
  ROUTE_DELAY_REASON_SELECTION_NAVIGATION: 'RouteDelayReasonSelectionPage',
  ROUTE_LOAD_NAVIGATION: 'RouteLoadPage',
  ROUTE_SELECTION_NAVIGATION: 'RouteSelectionPage',
  SELF_BILLING_NAVIGATION: 'SelfBillingPage',
  SELF_BILLING_PRINTER_NAVIGATION: 'SelfBillingPrinterPage',
  SELF_BILLING_SUMMARY_NAVIGATION: 'SelfBillingSummaryPage',
  SETTINGS_NAVIGATION: 'SettingsPage',
  SIGNATURE_REASON_SELECTION_NAVIGATION: 'SignatureReasonsSelectionPage',
  STOCK_NAVIGATION: 'StockPage',
  STOP_ARRIVAL_DETAILS_NAVIGATION: 'StopArrivalDetailsPage',
  STOP_ARRIVAL_ITEM_DETAILS_NAVIGATION: 'StopArrivalItemDetailsPage',
  STOP_DELAY_REASON_SELECTION_NAVIGATION: 'StopDelayReasonSelectionPage',
  STOP_DIRECTIONS_NAVIGATION: 'StopDirectionsPage',
  STOP_LIST_NAVIGATION: 'StopListPage',
  STOP_TYPE_SELECTION_NAVIGATION: 'StopTypeSelectionPage',
  SURVEY_LIST_NAVIGATION: 'SurveyListPage',
  SURVEY_NAVIGATION: 'SurveyPage',
  TRANSPORT_SELECTION_NAVIGATION: 'TransportSelectionPage',
  UNDELIVERABLE_REASON_SELECTION_NAVIGATION: 'UndeliverableReasonSelectionPage',
} as const

/**
 * The union of the page names, such as 'StopListPage', not of the constants' names. It is derived
 * from the object, so a new entry there extends it, and it needs the `as const`: without that the
 * values would widen to string and a misspelled page would compile. A name can't be worked out
 * from its constant, as LOAN_PACKAGING_NAVIGATION with 'LoanContainerPage' shows.
 */
export type PageName = (typeof pages)[keyof typeof pages]

/**
 * The annotation checks each name in a group, yet leaves the group wide enough that `includes`
 * takes any page; a literal tuple would accept only its own members. Order matters when a group is
 * opened as a stack: resetNavigation puts the last name on screen, so SettingsPage followed by
 * LoginPage shows the login with the settings below it. A page may stand in several groups, as
 * LoginPage does, and each group must be considered when a page is added.
 */
type PageGroup = readonly PageName[]

/** Where a user starts who isn't logged in. */
export const SETTINGS_AND_LOGIN_NAVIGATIONS: PageGroup = ['SettingsPage', 'LoginPage']

/** Without the buttons for breaks and the end of work. */
export const NO_HOS_PAGES: PageGroup = [
  'StopArrivalItemDetailsPage',
  'AddOrderPage',
  'LoginPage',
  'HosTypeSelectionPage',
]

/**
 * Each of these is also in NO_BOTTOMENU_PAGES, so a page without the side menu has no bottom menu
 * either. The lists are written out separately, and nothing but care keeps them in step.
 */
export const NO_SIDEMENU_PAGES: PageGroup = [
  'SettingsPage',
  'LoginPage',
  'OnBoardingPage',
  'PrivacyPolicyPage',
  'SurveyPage',
]

/**
 * The pages without the side menu, plus PhotoAlbumPage and ChangePasswordPage, which are missing
 * from that list. StopListPage, for one, is in neither.
 */
export const NO_BOTTOMENU_PAGES: PageGroup = [
  'SettingsPage',
  'LoginPage',
  'OnBoardingPage',
  'SurveyPage',
  'PhotoAlbumPage',
  'ChangePasswordPage',
  'PrivacyPolicyPage',
]

/** Where a running request says what it loads. */
export const PAGES_WITH_FORMS: PageGroup = ['SettingsPage', 'LoginPage', 'RouteLoadPage']
