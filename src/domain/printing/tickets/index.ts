/*
 * Kitchen tickets of guests' orders, and those of the cooks' stations. Every device of the restaurant hears of a ticket
 * several times over: it comes out once. `outcomes` tells how, step by step.
 *
 *    push messages, socket events, KOT buttons ─► entryPoints ──┬─► guardedPrint ─► printer
 *    what staff send to a cook's station ───────► stationPrint ─┤
 *    the server's list of open tickets ─────────► queueManager ─┘
 *
 * Tickets of what staff send are printed by the device that sends it. A cook's device prints those of its station, too, but
 * on the same printer only what that device didn't manage to print: see `samePrinter`.
 *
 * Who repeats what:
 *  - A ticket that prints by itself: the queue manager, every few seconds, for as long as the server lists it. That covers
 *    whatever went wrong: a lost message, a dead app, a printer that is off. In the background no timer runs: there the
 *    server repeats its push message, every few minutes.
 *  - A ticket that staff ask for, by a KOT button or before they accept an order: staff. They have been told that it failed.
 *  - A ticket that is printed before its order is accepted is unknown to the server: `ticketsAhead` follows the order.
 *  - Within one print, `kitchenTicket` goes round the kitchen's printers again after a moment: one may have been busy.
 */
export {
  currentKitchenStation,
  isKitchenStaffUser,
} from './deviceRules';
export {
  addVersionFromDispatchKey,
  buildQrKotDispatchKey,
  stationFromStaffKotDispatchKey,
} from './dispatchKeys';
export {
  handleServerKotPrintRequest,
  type OrderPrintOptions,
  printAdditionUnheard,
  printQrAddOnKotDirect,
  printQrOrderKotById,
  printQrOrderKotOnAccept,
  reconcileMissedQrKots,
  runQrKotPrint,
} from './entryPoints';
export {
  isGuestQrAutoPrintKotEnabled,
  readGuestQrAutoPrintKotPref,
  scheduleGuestQrKotPrefsReconcile,
  setAutoPrintKotForAll,
  setGuestQrAutoPrintKotEnabled,
} from './guestAutoPrint';
export { qrKotExtensionNo, qrOrderSegmentsFromOrder, type TitledSegment } from './guestSegments';
export { type LocalPrintRecord, LocalPrintStore } from './localPrintStore';
export { fetchPendingPrintJobById, requestRemotePrintFallback } from './printJobs';
export { isReadyToPrint } from './printWorkerHooks';
export {
  isPrintQueueManagerRunning,
  processPendingPrintJobs,
  startPrintQueueManager,
  stopPrintQueueManager,
  triggerImmediatePendingPrintJobs,
} from './queueManager';
export { printStationTicket } from './stationPrint';
export { followTicketsAhead } from './ticketsAhead';
export type { PrintAnswer, QrKotDispatchKey, QrKotPrintPayload, ServerPrintJob } from './types';
