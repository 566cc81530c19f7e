import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { isOfflineQueuedError } from '@/server/http/errors';
import { readWithWrites, writeKnownToReads } from '@/server/offline/writesDuringRead';
import { type WhatsAppReceiptSettings, whatsAppSettingsPath } from './api';
import { readWhatsAppReceiptSettings, updateWhatsAppReceiptSettings } from './settings';

/* The restaurant's receipt settings as this device keeps them, among its own: a sale asks there. */

const isSwitch = (value: unknown): value is boolean => typeof value === 'boolean';

function keep({
  enabled,
  defaultOn,
  requireConfirmation,
  deliveryMode,
}: Partial<WhatsAppReceiptSettings>): void {
  const device = usePosSettingsStore.getState();
  if (isSwitch(enabled)) device.setWhatsappReceiptEnabled(enabled);
  if (isSwitch(defaultOn)) device.setSendWhatsAppReceiptDefault(defaultOn);
  if (isSwitch(requireConfirmation)) device.setWhatsappAskEveryTime(requireConfirmation);
  if (deliveryMode) device.setWhatsappDeliveryMode(deliveryMode);
}

const kept = (): WhatsAppReceiptSettings => {
  const device = usePosSettingsStore.getState();
  return {
    enabled: device.whatsappReceiptEnabled,
    defaultOn: device.sendWhatsAppReceiptDefault,
    requireConfirmation: device.whatsappAskEveryTime,
    deliveryMode: device.whatsappDeliveryMode,
  };
};

/** Takes over what the restaurant has set. What was touched meanwhile, or waits for the network, stays. Never fails. */
export async function loadWhatsAppSettings(): Promise<void> {
  const { reply, writes } = await readWithWrites(whatsAppSettingsPath, readWhatsAppReceiptSettings);
  // Whether the cashier is asked each time is each device's own affair.
  keep({ ...reply.settings, requireConfirmation: undefined });
  for (const write of writes) keep(write);
}

/** On the device at once, and back again when the server refuses. */
export async function saveWhatsAppSetting(
  change: Partial<WhatsAppReceiptSettings>,
  key: string,
): Promise<unknown> {
  const before = kept();
  keep(change);
  const send = () => updateWhatsAppReceiptSettings(change, key);
  try {
    return await writeKnownToReads(whatsAppSettingsPath, change, send);
  } catch (error) {
    if (!isOfflineQueuedError(error)) {
      const names = Object.keys(change) as (keyof WhatsAppReceiptSettings)[];
      keep(Object.fromEntries(names.map((name) => [name, before[name]])));
    }
    throw error;
  }
}
