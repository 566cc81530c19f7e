/*
 * Lets the cashier switch the WhatsApp receipt on, choose how it is sent and see which number it
 * goes to. The mode and the number show only while the switch is on. The card sends nothing
 * itself: each change goes to a callback, and the card shows it once the caller passes the new
 * value back.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { WhatsAppDeliveryMode } from '@/domain/receipts/types';
import { isValidWhatsAppMobile, normalizeWhatsAppPhone } from '@/domain/support/whatsApp';
import { Box, Colors, FontWeight, Frame, IconSize, Layout, Space, Type } from '@/theme';
import { Icon } from './Icon';
import { Segments } from './Segments';
import { SwitchRow } from './SwitchRow';

interface Props {
  /** Whether a receipt is sent after the payment. */
  enabled: boolean;
  onEnabledChange: (enabled: boolean) => void;
  customerPhone: string;
  customerName?: string;
  onEditCustomer: () => void;
  /** The payment is under way. */
  disabled?: boolean;
  deliveryMode?: WhatsAppDeliveryMode;
  onDeliveryModeChange: (mode: WhatsAppDeliveryMode) => void;
}

/**
 * The keys are the delivery modes that `onDeliveryModeChange` reports, and `HINTS` needs an entry
 * for each of them.
 */
const MODES = [
  { key: 'device_share', label: 'Manual' },
  { key: 'cloud_api', label: 'Automatic' },
] as const;

const HINTS = {
  device_share: 'Opens WhatsApp with a branded receipt. Cashier taps Send.',
  cloud_api: 'Sends automatically after payment. Never blocks billing.',
};

/** Whether and how a guest gets the receipt on WhatsApp. The caller keeps the choices. */
export function ReceiptDeliveryCard({
  enabled,
  onEnabledChange,
  customerPhone,
  customerName,
  onEditCustomer,
  disabled = false,
  deliveryMode,
  onDeliveryModeChange,
}: Props) {
  // Anything but `cloud_api`, a missing mode included, is shown as manual. The caller isn't told
  // of this fallback: `onDeliveryModeChange` runs only on a choice.
  const mode = deliveryMode === 'cloud_api' ? 'cloud_api' : 'device_share';
  return (
    <View style={styles.card}>
      <Text accessibilityRole="header" style={styles.title}>
        Receipt delivery
      </Text>
      <SwitchRow
        label="Send via WhatsApp"
        hint={HINTS[mode]}
        value={enabled}
        onValueChange={onEnabledChange}
        disabled={disabled}
      />
      {enabled && (
        <>
          <Segments value={mode} options={MODES} onChange={onDeliveryModeChange} disabled={disabled} />
          <CustomerMobile phone={customerPhone} name={customerName} onPress={onEditCustomer} />
        </>
      )}
    </View>
  );
}

/**
 * The whole row is the button, and the word "Edit" is only a sign of that. An invalid number still
 * shows, in the warning colour and with a line below that says what is needed.
 */
function CustomerMobile({ phone, name, onPress }: { phone: string; name?: string; onPress: () => void }) {
  // Judges the phone as it was passed in, not the text built below. An empty one needs no case of
  // its own here, only for the words that replace it.
  const isValid = isValidWhatsAppMobile(phone);
  // A blank phone gives a prompt, since a lone plus sign would say nothing. Otherwise the plus is
  // put before the normalised digits, so what is shown may differ from what was typed.
  const number = phone.trim() ? `+${normalizeWhatsAppPhone(phone)}` : 'Add customer mobile';
  const warning = Colors.badge.warning.text;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Icon
        name="logo-whatsapp"
        size={IconSize.md}
        color={isValid ? Colors.badge.success.text : Colors.warning}
      />
      <View style={styles.texts}>
        <Text style={styles.caption}>CUSTOMER MOBILE</Text>
        <Text style={[Type.bodyMd, { color: isValid ? Colors.textPrimary : warning }]}>
          {[name?.trim(), number].filter(Boolean).join(' · ')}
        </Text>
        {!isValid && (
          <Text style={[Type.caption, { color: warning }]}>Valid 10-digit mobile required to send</Text>
        )}
      </View>
      <Text style={styles.edit}>Edit</Text>
    </Pressable>
  );
}

/**
 * The texts take the room that the icon and "Edit" leave, so a long name wraps instead of pushing
 * "Edit" out of the row.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2], padding: Space[3] },
  title: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  row: {
    ...Frame.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: Layout.minTapTarget,
    padding: Space[3],
  },
  texts: { flex: 1 },
  caption: { ...Type.caption, fontWeight: FontWeight.bold, letterSpacing: 0.4, color: Colors.textSecondary },
  edit: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  pressed: { opacity: 0.7 },
});
