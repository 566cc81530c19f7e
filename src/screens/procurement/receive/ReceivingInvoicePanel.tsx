/*
 * Shows the part of the receiving form that holds the supplier's invoice: buttons to read it from
 * a picture, the fields of its head and the switch for interstate supply. It keeps no copy of the
 * bill. What the user enters goes up through onChange and comes back in the bill prop, so fields
 * filled by a scan and fields filled by hand end up in the same place.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { Icon } from '@/components/Icon';
import { inputsOf } from '@/components/inputsOf';
import { SwitchRow } from '@/components/SwitchRow';
import type { BillHead } from '@/domain/procurement/billForm';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Frame, IconSize, Layout, Space, Type } from '@/theme';
import { InvoiceFields } from '../bills/InvoiceFields';

interface Props {
  bill: BillHead;
  /**
   * Gets only the fields that have changed, so the parent must merge them into the bill; replacing
   * it would lose the rest.
   */
  onChange: (part: Partial<BillHead>) => void;
  /**
   * Both buttons call this without an argument, so the parent is not told which of them was
   * pressed.
   */
  onScan: () => void;
}

/**
 * The switch is wired through inputsOf, which takes the same bill and onChange as the fields above
 * it, so a change of isInterState follows the same path as the rest.
 */
export function ReceivingInvoicePanel({ bill, onChange, onScan }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.panel}>
      <View style={styles.head}>
        <Icon name="document-text-outline" size={IconSize.sm} color={Colors.primary} />
        <Text accessibilityRole="header" style={styles.title}>
          {t.peInvoicePlaceholder}
        </Text>
      </View>
      <FieldRow>
        <Button
          label={t.poScanInvoice}
          leftIcon={<Icon name="camera-outline" size={IconSize.sm} color={Colors.textInverse} />}
          style={styles.button}
          onPress={onScan}
        />
        <Button
          label="Upload photo"
          variant="secondary"
          leftIcon={<Icon name="image-outline" size={IconSize.sm} color={Colors.primary} />}
          style={styles.button}
          onPress={onScan}
        />
      </FieldRow>
      <Text style={styles.hint}>Scan or upload supplier invoice to auto-fill items, GST and prices.</Text>
      <InvoiceFields bill={bill} onChange={onChange} />
      <SwitchRow label={t.peInterState} {...inputsOf(bill, onChange).toggle('isInterState')} />
    </View>
  );
}

/**
 * The buttons get a narrow side padding because two of them, each with an icon, share one row.
 */
const styles = StyleSheet.create({
  panel: {
    ...Frame.lg,
    gap: Space[3],
    padding: Layout.cardPadding,
    borderColor: Colors.primaryTintBorder,
    backgroundColor: Colors.primarySubtle,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  button: { paddingHorizontal: Space[1] },
  hint: { ...Type.caption, color: Colors.textMutedStrong },
});
