/*
 * Draws one saved purchase bill: supplier, number, invoice date, payment state and total, with a
 * footer to open it or get its PDF. It holds no state; presses hand the whole entry back to the
 * caller. The footer sits beside the pressable body, not inside it, so a press on the PDF button
 * doesn't also open the bill.
 */
import { Pressable, Text, View } from 'react-native';
import { formatInr } from '@/domain/procurement/amounts';
import { billGrandTotal, billPaymentTheme, formatBillNumber } from '@/domain/procurement/bills';
import { formatTypedDate } from '@/domain/procurement/dates';
import type { SavedPurchaseEntry } from '@/domain/procurement/types';
import { Colors } from '@/theme';
import { hubCard } from './hubCardStyles';
import { OpenLink } from './OpenLink';
import { PaperButton } from './PaperButton';
import { SupplierHead } from './SupplierHead';

interface Props {
  entry: SavedPurchaseEntry;
  /**
   * Disables the PDF button only; the bill can still be opened while a document is being made.
   */
  isBusy: boolean;
  onOpen: (entry: SavedPurchaseEntry) => void;
  onPdf: (entry: SavedPurchaseEntry) => void;
}

export function PurchaseBillPremiumCard({ entry, isBusy, onOpen, onPdf }: Props) {
  // `||` also catches an empty name, not just a missing one, so the avatar and the spoken name
  // have text to work with.
  const supplier = entry.supplierName || 'Supplier';
  // Spoken with the footer's controls, whose labels are the same on each card: without a supplier
  // name it reads "Supplier, " and the bill number.
  const name = `${supplier}, ${formatBillNumber(entry)}`;
  return (
    <View style={hubCard.card}>
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(entry)}
        style={({ pressed }) => [hubCard.body, pressed && hubCard.pressed]}
      >
        <SupplierHead
          supplier={supplier}
          about={`${formatBillNumber(entry)}\n${formatTypedDate(entry.invoiceDate)}`}
          status={billPaymentTheme(entry.paymentStatus, Colors)}
        />
        <View>
          <Text style={hubCard.amount}>₹{formatInr(billGrandTotal(entry))}</Text>
          <Text style={hubCard.meta}>Bill total</Text>
        </View>
      </Pressable>
      <View style={hubCard.footer}>
        <OpenLink label="View bill" of={name} onPress={() => onOpen(entry)} />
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
