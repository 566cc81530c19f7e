/*
 * Holds the pieces from which the bill view of a table is put together: guest, totals, print
 * choice, receipt and the states shown when there are no lines. The components keep no state of
 * their own. Values come in as props and changes go back through callbacks, while the settings
 * store supplies the starting choices and decides whether a receipt is offered at all. The receipt
 * part also writes the delivery mode back to that store.
 */
import { StyleSheet, Text, View } from 'react-native';
import { EmptyState } from '@/components/EmptyState';
import { LoadingState } from '@/components/LoadingState';
import { OptionRow } from '@/components/OptionRow';
import { ReceiptDeliveryCard } from '@/components/ReceiptDeliveryCard';
import { RetryState } from '@/components/RetryState';
import type { WhatsAppDeliveryMode } from '@/domain/receipts/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { isValidWhatsAppMobile } from '@/domain/support/whatsApp';
import { formatMsg, useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Box, Colors, FontWeight, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import type { Guest } from './billAndCollect';
import { GuestFields } from './OrderParts';

/**
 * What staff can change for one bill. It starts from the settings and is then held by the bill
 * view, which merges partial changes into it.
 */
interface BillChoices {
  printsBill: boolean;
  sendsReceipt: boolean;
  deliveryMode: WhatsAppDeliveryMode;
}

/** The choices that the device's settings make. */
export function usualBillChoices(): BillChoices {
  // Reads the settings once, without subscribing, so the function can serve as an initial value
  // outside rendering. A receipt is preselected when the feature is enabled and its default is on:
  // enabled with the default off gives sendsReceipt false.
  const settings = usePosSettingsStore.getState();
  return {
    printsBill: settings.autoPrintBill,
    sendsReceipt: settings.whatsappReceiptEnabled && settings.sendWhatsAppReceiptDefault,
    deliveryMode: settings.whatsappDeliveryMode,
  };
}

export function GuestCard({ name, phone }: Guest) {
  // With neither name nor phone there is no card, not even its heading. With one of them, the
  // checks below leave out the other line, so no empty text takes up space.
  if (!name && !phone) return null;
  return (
    <View style={styles.card}>
      <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>Guest</Text>
      {name !== '' && (
        <Text numberOfLines={3} style={[styles.strong, { color: Colors.textPrimary }]}>
          {name}
        </Text>
      )}
      {phone !== '' && (
        <Text numberOfLines={2} style={[Type.label, { color: Colors.textPrimary }]}>
          {phone}
        </Text>
      )}
    </View>
  );
}

/**
 * States of a bill without lines to show. Failure has no flag: it is what remains when the bill is
 * neither loading nor known to be empty.
 */
interface MissingBillProps {
  isLoading: boolean;
  /** The table has no open order. */
  isNone: boolean;
  onRetry: () => void;
}

/**
 * The order of the checks matters. Loading comes first, so a bill still on its way is not reported
 * as empty or failed, and retry is offered last, when both flags are false.
 */
export function MissingBill({ isLoading, isNone, onRetry }: MissingBillProps) {
  if (isLoading) {
    return <LoadingState embedded title="Loading bill…" subtitle="Fetching items for this table order." />;
  }
  if (isNone) {
    return (
      <EmptyState
        embedded
        title="No items on this bill"
        subtitle="Send dishes to kitchen first, then generate the bill."
      />
    );
  }
  return (
    <RetryState
      title="Could not load bill items"
      subtitle="Check the connection, then retry. Collect stays disabled until items load."
      onRetry={onRetry}
    />
  );
}

export function BillTotals({ total }: { total: number }) {
  const { t } = useTranslation();
  // Formatted once and used in both rows, so subtotal and grand total cannot differ in rounding or
  // notation.
  const amount = formatRupees(total);
  return (
    <View style={styles.totals}>
      <View style={styles.sum}>
        <Text style={[Type.label, { color: Colors.textPrimary }]}>{t.dineSubtotal}</Text>
        <Text style={styles.figure}>{amount}</Text>
      </View>
      <View style={styles.sum}>
        <Text style={[styles.strong, { color: Colors.textPrimary }]}>{t.dineGrandTotal}</Text>
        <Text style={[styles.strong, styles.figure]}>{amount}</Text>
      </View>
    </View>
  );
}

interface PrintChoiceProps {
  tableName: string;
  printsBill: boolean;
  onChange: (printsBill: boolean) => void;
}

export function PrintChoice({ tableName, printsBill, onChange }: PrintChoiceProps) {
  const { t } = useTranslation();
  // Returns the handler instead of acting at once, so choose(true) can be given to onPress during
  // rendering. The haptic call is not awaited, and the choice changes without delay.
  const choose = (prints: boolean) => () => {
    void triggerHaptic('light');
    onChange(prints);
  };
  // The footnote follows the selected option. Its table placeholder falls back to "this table"
  // when the name is empty, so the sentence still reads properly.
  const foot = printsBill ? t.dineCollectFootWithPrint : t.dineCollectFootCollectOnly;
  return (
    <View role="radiogroup" style={styles.choice}>
      <OptionRow label={t.dinePrintBillCheckbox} selected={printsBill} onPress={choose(true)} />
      <OptionRow label={t.dineCollectOnlyCheckbox} selected={!printsBill} onPress={choose(false)} />
      <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>
        {formatMsg(foot, { table: tableName || 'this table' })}
      </Text>
    </View>
  );
}

/**
 * The guest is checked and shown on the card, while typed is what the input fields hold. Both are
 * passed because the text in the fields can be unfinished.
 */
interface ReceiptProps {
  choices: BillChoices;
  onChange: (part: Partial<BillChoices>) => void;
  guest: Guest;
  typed: Guest;
  onType: (part: Partial<Guest>) => void;
  isEditing: boolean;
  onEdit: () => void;
  disabled: boolean;
}

/** Whether the guest gets a receipt on the phone. */
export function Receipt(props: ReceiptProps) {
  const { choices, onChange, guest, typed, onType, isEditing, onEdit, disabled } = props;
  // Subscribes to the setting, unlike usualBillChoices, so the card goes away if the receipt
  // feature is switched off while the bill is open.
  const isOffered = usePosSettingsStore((settings) => settings.whatsappReceiptEnabled);
  if (!isOffered) return null;
  // True when a receipt is wanted but cannot be addressed. It keeps the guest fields open even if
  // nobody asked to edit; with the receipt switched off, a bad number does not matter.
  const lacksPhone = choices.sendsReceipt && !isValidWhatsAppMobile(guest.phone);
  return (
    <>
      <ReceiptDeliveryCard
        enabled={choices.sendsReceipt}
        onEnabledChange={(sendsReceipt) => {
          onChange({ sendsReceipt });
          // Switching the receipt on without a valid number leads directly to the guest fields.
          // Switching it off, or on with a good number, leaves them alone.
          if (sendsReceipt && !isValidWhatsAppMobile(guest.phone)) onEdit();
        }}
        customerPhone={guest.phone}
        customerName={guest.name}
        onEditCustomer={onEdit}
        disabled={disabled}
        deliveryMode={choices.deliveryMode}
        onDeliveryModeChange={(deliveryMode) => {
          onChange({ deliveryMode });
          // The delivery mode is stored for the device as well as for this bill. The receipt
          // switch above changes this bill alone.
          usePosSettingsStore.getState().setWhatsappDeliveryMode(deliveryMode);
        }}
      />
      {(isEditing || lacksPhone) && (
        <GuestFields
          typed={typed}
          onType={onType}
          nameLabel="Customer name (optional)"
          phoneLabel="Customer mobile (10 digits)"
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  card: { ...Box.lg, padding: Space[3] },
  strong: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  totals: { gap: Space[1], paddingVertical: Space[3], paddingRight: Space[2] },
  sum: { flexDirection: 'row', justifyContent: 'space-between', gap: Space[3] },
  figure: { fontVariant: ['tabular-nums'], color: Colors.textPrimary },
  choice: { gap: Space[2] },
});
