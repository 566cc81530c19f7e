/*
 * Draws a row for each payment method with its amount and share, and a bar of the same share
 * below. The figures arrive finished in the rows, while the icon, colour and name are looked up
 * here by method.
 */
import { StyleSheet, Text, View } from 'react-native';
import { RatioBar } from '@/components/RatioBar';
import { formatPaymentMethodLabel } from '@/domain/orders/rules/payment';
import { useTranslation } from '@/i18n';
import { Colors, FontSize, FontWeight, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { PAYMENT_META, type PaymentRow } from './payments';
import { Section } from './Section';

/** The revenue of each payment method. */
export function PaymentRows({ rows }: { rows: readonly PaymentRow[] }) {
  const { t } = useTranslation();
  return (
    <Section icon="wallet-outline" title={t.reportPaymentsTitle} lede={t.reportPaymentsLede}>
      {rows.map(({ method, total, percent }) => {
        // Each method that comes in needs an entry here, because taking fields from a missing one
        // would throw.
        const { icon, color } = PAYMENT_META[method];
        const name = method === 'unknown' ? t.payMethodOther : formatPaymentMethodLabel(method, t);
        // A method without revenue stays in the list but is faded. The percentage counts to 100
        // and the bar takes a part of one, so 25 becomes 0.25.
        return (
          <View key={method} style={[styles.row, total <= 0 && styles.unused]}>
            <View style={styles.line}>
              <Text style={styles.icon}>{icon}</Text>
              <Text style={styles.method}>{name}</Text>
              <Text style={styles.total}>{formatWholeRupees(total)}</Text>
              <Text style={styles.percent}>{percent}%</Text>
            </View>
            <RatioBar ratio={percent / 100} color={color} height={6} />
          </View>
        );
      })}
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { gap: Space[1.5] },
  unused: { opacity: 0.65 },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  icon: { fontSize: FontSize.lg },
  method: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  total: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  percent: { ...Type.label, minWidth: 40, textAlign: 'right', color: Colors.textSecondary },
});
