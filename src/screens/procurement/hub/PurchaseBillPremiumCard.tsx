import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Pill } from '@/components/Pill';
import { formatInr } from '@/domain/procurement/amounts';
import { billGrandTotal, billPaymentTheme, formatBillNumber } from '@/domain/procurement/bills';
import { formatTypedDate } from '@/domain/procurement/dates';
import type { SavedPurchaseEntry } from '@/domain/procurement/types';
import { Colors, Layout } from '@/theme';
import { hubCard } from './hubCardStyles';
import { PaperButton } from './PaperButton';
import { SupplierAvatar } from './SupplierAvatar';

interface Props {
  entry: SavedPurchaseEntry;
  isBusy: boolean;
  onOpen: (entry: SavedPurchaseEntry) => void;
  onPdf: (entry: SavedPurchaseEntry) => void;
}

/** A vendor's bill in the list. */
export function PurchaseBillPremiumCard({ entry, isBusy, onOpen, onPdf }: Props) {
  const supplier = entry.supplierName || 'Supplier';
  const name = `${supplier}, ${formatBillNumber(entry)}`;
  const payment = billPaymentTheme(entry.paymentStatus, Colors);
  return (
    <View style={hubCard.card}>
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(entry)}
        style={({ pressed }) => [hubCard.body, pressed && hubCard.pressed]}
      >
        <View style={hubCard.head}>
          <SupplierAvatar name={supplier} />
          <View style={hubCard.about}>
            <View style={hubCard.names}>
              <Text numberOfLines={2} style={hubCard.name}>
                {supplier}
              </Text>
              <Text style={hubCard.meta}>
                {`${formatBillNumber(entry)}\n${formatTypedDate(entry.invoiceDate)}`}
              </Text>
            </View>
            <Pill dot label={payment.label} look={payment} />
          </View>
        </View>
        <View>
          <Text style={hubCard.amount}>₹{formatInr(billGrandTotal(entry))}</Text>
          <Text style={hubCard.meta}>Bill total</Text>
        </View>
      </Pressable>
      <View style={hubCard.footer}>
        <Pressable
          accessibilityRole="button"
          aria-valuetext={name}
          onPress={() => onOpen(entry)}
          style={({ pressed }) => [styles.open, pressed && hubCard.pressed]}
        >
          <Text style={hubCard.link}>View bill →</Text>
        </Pressable>
        <PaperButton
          icon="download-outline"
          label="PDF"
          of={name}
          disabled={isBusy}
          onPress={() => onPdf(entry)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  open: { flexGrow: 1, minHeight: Layout.minTapTarget, justifyContent: 'center' },
});
