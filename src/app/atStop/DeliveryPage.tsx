import { DeliveryPaymentsSummary } from '../../payments/DeliveryPaymentsSummary'
import { StopArrivalItemDetailsPage } from '../../stopService/pages/items/StopArrivalItemDetailsPage'

/** The goods of a stop, and what the customer pays for them. */
export const DeliveryPage = () => <StopArrivalItemDetailsPage header={<DeliveryPaymentsSummary />} />
