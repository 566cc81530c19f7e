/*
 * Kitchen tickets that print by themselves. Every device of the restaurant hears of a ticket several times over: it comes
 * out once. `outcomes` tells how, step by step.
 *
 *    push messages, socket events, screens ─► entryPoints ─┐
 *    the server's list of open tickets ─────► queueManager ─┼─► guardedPrint ─► printer
 *    what did not come out ─────────────────► escalations ──┘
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
  printQrAddOnKotDirect,
  printQrAddOnKotDirectDetailed,
  printQrOrderKotById,
  printQrOrderKotOnAccept,
  reconcileMissedQrKots,
} from './entryPoints';
export {
  cancelQrKotEscalation,
  cancelQrKotEscalationsForOrder,
  escalateQrKotPrint,
  printGuaranteedQrKotJobDetailed,
  runQrKotPrint,
  runQrKotPrintDetailed,
} from './escalations';
export {
  isGuestQrAutoPrintKotEnabled,
  readGuestQrAutoPrintKotPref,
  scheduleGuestQrKotPrefsReconcile,
  setGuestQrAutoPrintKotEnabled,
} from './guestAutoPrint';
export { qrKotExtensionNo, qrOrderSegmentsFromOrder, type TitledSegment } from './guestSegments';
export { type LocalPrintRecord, LocalPrintStore } from './localPrintStore';
export { fetchPendingPrintJobById } from './printJobs';
export {
  isPrintQueueManagerRunning,
  processPendingPrintJobs,
  startPrintQueueManager,
  stopPrintQueueManager,
  triggerImmediatePendingPrintJobs,
} from './queueManager';
export type { PrintAnswer, QrKotDispatchKey, QrKotPrintPayload, ServerPrintJob } from './types';
