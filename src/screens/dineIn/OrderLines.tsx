import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { Pill } from '@/components/Pill';
import { Stepper } from '@/components/Stepper';
import { dineInLineKey, unitPriceOf } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { formatRupees, round2 } from '@/utils/money';

interface HeadingProps {
  title: string;
  hint?: string;
  badge?: string;
  icon?: IconName;
}

export function LinesHeading({ title, hint, badge, icon }: HeadingProps) {
  const colors = useThemeColors();
  return (
    <View style={styles.heading}>
      <View style={styles.line}>
        {icon && <Icon name={icon} size={IconSize.xs} color={colors.primary} />}
        <Text accessibilityRole="header" style={[styles.title, { color: colors.textPrimary }]}>
          {title}
        </Text>
        {badge && <Pill label={badge} look={{ bg: colors.badge.info.bg, fg: colors.badge.info.text }} />}
      </View>
      {hint && <Text style={[Type.caption, { color: colors.textMutedStrong }]}>{hint}</Text>}
    </View>
  );
}

interface LineProps {
  line: CartLine;
  name: string;
}

function Amounts({ line, name }: LineProps) {
  const colors = useThemeColors();
  return (
    <View style={styles.line}>
      <Text numberOfLines={2} style={[styles.name, { color: colors.textPrimary }]}>
        {name}
      </Text>
      <Text style={[styles.total, { color: colors.textPrimary }]}>
        {formatRupees(round2(unitPriceOf(line) * line.quantity))}
      </Text>
    </View>
  );
}

function UnitPrice({ line }: { line: CartLine }) {
  const { textMutedStrong } = useThemeColors();
  return (
    <Text style={[styles.price, { color: textMutedStrong }]}>
      {`${formatRupees(unitPriceOf(line))} × ${line.quantity}`}
    </Text>
  );
}

/** A line that doesn't change any more. */
export const SentLine = memo(function SentLine(props: LineProps) {
  const { divider } = useThemeColors();
  return (
    <View style={[styles.sent, { borderColor: divider }]}>
      <Amounts {...props} />
      <UnitPrice line={props.line} />
    </View>
  );
});

/** Reads the quantity at the tap: the screen may not have shown the tap before yet. */
function changeQuantity(line: CartLine, quantityAfter: (quantity: number) => number): void {
  void triggerHaptic('light');
  const { getActiveTableOrder, updateItemQty } = useDineInStore.getState();
  const key = dineInLineKey(line);
  const present = getActiveTableOrder()?.items.find((one) => dineInLineKey(one) === key);
  if (present) updateItemQty(present, quantityAfter(present.quantity));
}

/** A line that the kitchen doesn't have yet. */
export const NewLine = memo(function NewLine({ disabled, ...props }: LineProps & { disabled: boolean }) {
  const colors = useThemeColors();
  const { line, name } = props;
  const change = (quantityAfter: (quantity: number) => number) =>
    disabled ? undefined : () => changeQuantity(line, quantityAfter);
  return (
    <View style={[styles.new, { borderColor: colors.border, backgroundColor: colors.surface }]}>
      <Amounts {...props} />
      <View style={styles.line}>
        <UnitPrice line={line} />
        <Stepper
          value={line.quantity}
          onDecrease={change((quantity) => quantity - 1)}
          onIncrease={change((quantity) => quantity + 1)}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Remove ${name}`}
          disabled={disabled}
          onPress={change(() => 0)}
          style={({ pressed }) => [styles.bin, pressed && { backgroundColor: colors.errorBg }]}
        >
          <Icon
            name="trash-outline"
            size={IconSize.sm}
            color={disabled ? colors.disabled : colors.badge.error.text}
          />
        </Pressable>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  heading: { gap: Space[0.5], paddingTop: Space[4], paddingBottom: Space[2] },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.bodyMd, flexShrink: 1, fontWeight: FontWeight.bold },
  sent: { paddingVertical: Space[2], borderBottomWidth: Layout.divider },
  new: {
    gap: Space[1],
    marginBottom: Space[2],
    paddingTop: Space[2],
    paddingBottom: Space[1],
    paddingLeft: Space[3],
    paddingRight: Space[1],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.lg,
  },
  name: { ...Type.bodyMd, flex: 1 },
  total: {
    ...Type.bodyMd,
    paddingRight: Space[2],
    fontWeight: FontWeight.bold,
    fontVariant: ['tabular-nums'],
  },
  price: { ...Type.label, flex: 1, fontVariant: ['tabular-nums'] },
  bin: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
  },
});
