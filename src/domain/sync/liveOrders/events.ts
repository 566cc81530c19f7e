import { noteStationTicket } from '@/domain/printing/stationTickets';
import { isRecord } from '@/utils/serverValues';
import {
  handleGlobalQrOrderCreated,
  handleGuestTableQrAwaitingAcceptance,
  handleOrderCreated,
} from './arrivals';
import {
  handleCustomerOrderRequest,
  handleOrderModified,
  handleOrderPatch,
  handleOrderUpdated,
} from './changes';
import { handleOrderMessage } from './messages';
import { handleKotPrintRequested, handleOrderAddOn, handleQrKotJobReady } from './tickets';

/**
 * What the server tells the restaurant's devices, and who takes it in. Events come twice, late and out of order, also to
 * the device that caused them. A ticket that could not be printed ("kotPrintFailed") is left to the queue of print jobs,
 * which tries it again.
 */
export const orderEvents: Record<string, (payload: unknown) => void> = {
  orderCreated: handleOrderCreated,
  orderPatch: handleOrderPatch,
  orderUpdated: handleOrderUpdated,
  orderCancelled: handleOrderUpdated,
  orderAutoConfirmed: (payload) => (isRecord(payload) ? handleOrderCreated : handleOrderUpdated)(payload),
  orderAddOn: handleOrderAddOn,
  guestTableQrAwaitingAcceptance: handleGuestTableQrAwaitingAcceptance,
  kotPrintRequested: handleKotPrintRequested,
  qrKotJobReady: handleQrKotJobReady,
  'kitchen:new-order': noteStationTicket,
  ORDER_CREATED: handleGlobalQrOrderCreated,
  globalQrOrderCreated: handleGlobalQrOrderCreated,
  COUNTER_ORDER_CREATED: handleGlobalQrOrderCreated,
  customerOrderRequest: handleCustomerOrderRequest,
  'order:modified': handleOrderModified,
  orderMessage: handleOrderMessage,
};
