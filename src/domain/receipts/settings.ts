import { create } from 'zustand';
import { forgetAfter } from '@/server/session/lifetimes';
import { isRecord, unwrapData } from '@/utils/serverValues';
import { receiptDeliveryAPI, type WhatsAppReceiptSettings } from './api';
import { readDeliveryMode, type WhatsAppDeliveryMode } from './types';

/** What the server allows this restaurant, and how it has set its receipts. */
export interface WhatsAppEntitlements {
  effectiveMode: WhatsAppDeliveryMode;
  /** Missing while the server has told none. */
  settings?: Partial<WhatsAppReceiptSettings>;
}

const UNKNOWN: WhatsAppEntitlements = { effectiveMode: 'device_share' };

function readEntitlements(body: unknown): WhatsAppEntitlements {
  const answer = unwrapData(body);
  if (!isRecord(answer)) return UNKNOWN;
  const effectiveMode = readDeliveryMode(answer.effectiveMode);
  return isRecord(answer.settings) ? { effectiveMode, settings: answer.settings } : { effectiveMode };
}

export const fetchWhatsAppEntitlements = async (): Promise<WhatsAppEntitlements> =>
  readEntitlements((await receiptDeliveryAPI.getEntitlements()).data);

/** Saves what has changed, for the whole restaurant. */
export const updateWhatsAppReceiptSettings = async (
  change: Partial<WhatsAppReceiptSettings>,
  key?: string,
): Promise<WhatsAppEntitlements> =>
  readEntitlements((await receiptDeliveryAPI.updateSettings(change, key)).data);

interface EntitlementsState {
  /** The last answer for this restaurant. */
  entitlements: WhatsAppEntitlements;
  loading: boolean;
  /** When the last fetch ended, in milliseconds, however it went. */
  lastFetchedAt: number;
  /** Always asks. Never rejects: without an answer it resolves with manual delivery and no settings. */
  refresh(): Promise<WhatsAppEntitlements>;
}

export const useWhatsAppEntitlementsStore = create<EntitlementsState>()((set) => ({
  entitlements: UNKNOWN,
  loading: false,
  lastFetchedAt: 0,
  async refresh() {
    set({ loading: true });
    const answer = await fetchWhatsAppEntitlements().catch(() => null);
    set({ loading: false, lastFetchedAt: Date.now(), ...(answer && { entitlements: answer }) });
    return answer ?? UNKNOWN;
  },
}));

forgetAfter('restaurant', () => useWhatsAppEntitlementsStore.setState({ entitlements: UNKNOWN }));

/** For the settings screen. Never rejects: without an answer there are no `settings`. */
export const readWhatsAppReceiptSettings = (): Promise<WhatsAppEntitlements> =>
  useWhatsAppEntitlementsStore.getState().refresh();
