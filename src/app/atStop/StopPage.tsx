import { getDriverCanViewAndReceivePayment } from '../../configuration/selectors'
import { DeliveryDocumentsView } from '../../documents/handOver/DeliveryDocumentsView'
import { ConnectedPendingCreditsList } from '../../payments/ConnectedPendingCreditsList'
import {
  hasConsignedSkusInSelectedStop,
  hasDocumentsInSelectedStop,
  hasPendingPaymentsInSelectedStop,
  shouldShowStopSummaryCarousel,
} from '../../route/selectors'
import { ConsignedSkuListCard } from '../../stock/loans/ConsignedSkuListCard'
import { EtaCard } from '../../stopService/pages/details/EtaCard'
import { FinancialSummaryCard } from '../../stopService/pages/details/FinancialSummaryCard'
import { InstructionsCard } from '../../stopService/pages/details/InstructionsCard'
import { OrderSummaryCard } from '../../stopService/pages/details/OrderSummaryCard'
import { PendingActionsCard } from '../../stopService/pages/details/PendingActionsCard'
import { PickupReports } from '../../stopService/pages/details/PickupReports'
import { PromotionsCard } from '../../stopService/pages/details/PromotionsCard'
import { SizesCard } from '../../stopService/pages/details/SizesCard'
import { StopArrivalDetailsPage } from '../../stopService/pages/details/StopArrivalDetailsPage'
import type { StopView } from '../../stopService/pages/details/StopDetailsCarousel'
import { StopTimesCard } from '../../stopService/pages/details/StopTimesCard'
import { TimeWindowsCard } from '../../stopService/pages/details/TimeWindowsCard'
import { FeedbackCard } from '../../stopService/pages/signature/FeedbackCard'
import { SignatureCard } from '../../stopService/pages/signature/SignatureCard'

/** The views of a stop side by side, each with its cards from top to bottom. */
const views: readonly StopView[] = [
  {
    label: 'loader.stop',
    isOffered: () => true,
    cards: (
      <>
        <PendingActionsCard />
        <InstructionsCard />
        <StopTimesCard />
        <TimeWindowsCard />
        <SizesCard />
        <EtaCard />
        <OrderSummaryCard />
      </>
    ),
  },
  {
    label: 'driver.financial.summary',
    isOffered: shouldShowStopSummaryCarousel,
    cards: (
      <>
        <PendingActionsCard />
        <FinancialSummaryCard />
        <PickupReports />
        <PromotionsCard />
        <ConsignedSkuListCard isSummary />
        <FeedbackCard />
        <SignatureCard />
      </>
    ),
  },
  {
    label: 'driver.loanManagement',
    isOffered: hasConsignedSkusInSelectedStop,
    cards: <ConsignedSkuListCard />,
  },
  {
    label: 'driver.Stop.arrival.pending.credits',
    isOffered: state => hasPendingPaymentsInSelectedStop(state) && getDriverCanViewAndReceivePayment(state),
    cards: <ConnectedPendingCreditsList />,
  },
  {
    label: 'driver.stopDocuments',
    isOffered: hasDocumentsInSelectedStop,
    cards: <DeliveryDocumentsView />,
  },
]

export const StopPage = () => <StopArrivalDetailsPage views={views} />
