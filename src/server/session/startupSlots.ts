import type { QrNotificationAction } from '@/platform/types';
import type { UnknownRecord } from '@/utils/serverValues';

/** A kitchen ticket as a push message asks for it. */
export interface QrPrintRequest {
  orderId?: string;
  printJobId?: string;
  dispatchKey?: string;
  kotType?: string;
  tableName?: string;
  version?: number;
  extensionNo?: number;
  lines?: readonly unknown[];
  reason?: string;
  /** Who accepted the order. */
  actorUserId?: string;
}

interface QrAddOnAnnouncement {
  orderId: string;
  dispatchKey: string;
  tableName: string;
  version?: number;
  extensionNo?: number;
  addOnItems?: unknown[];
}

/** What the start of the app, the session and push messages set off in subjects that are built on top of them. */
interface StartupSlots {
  /** Prints a guest's kitchen ticket, once. Handles its own failures. */
  handleServerKotPrintRequest(request: QrPrintRequest): Promise<unknown>;
  isPrinted(dispatchKey: string): boolean | Promise<boolean>;
  playGuestQrIncomingAlert(alert: { dedupeKey: string }): Promise<unknown>;
  announceKotOrderVoice(order: UnknownRecord): Promise<unknown>;
  announceQrOrderAddOn(addOn: QrAddOnAnnouncement): Promise<unknown>;
  /** Sends the background print worker its configuration, built from the session of this moment. */
  syncNativeQrKotConfig(): Promise<unknown>;
  /** A tap on the notification of a guest's order while no screen is there to take it. */
  handleQrNotificationAction(action: QrNotificationAction): Promise<void>;
}

const nothing = async () => undefined;

/** Until a subject fills its slots, they do nothing. */
export const startupSlots: StartupSlots = {
  handleServerKotPrintRequest: nothing,
  isPrinted: () => false,
  playGuestQrIncomingAlert: nothing,
  announceKotOrderVoice: nothing,
  announceQrOrderAddOn: nothing,
  syncNativeQrKotConfig: nothing,
  handleQrNotificationAction: nothing,
};

export function fillStartupSlots(slots: Partial<StartupSlots>): void {
  Object.assign(startupSlots, slots);
}
