import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { Pill } from '@/components/Pill';
import { Stepper } from '@/components/Stepper';
import { dineInLineKey, unitPriceOf } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { noteUncovered } from '@/platform/secondTap';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { formatRupees, round2 } from '@/utils/money';

interface HeadingProps {
  title: string;
  hint?: string;
  badge?: string;
  icon?: IconName;
}

export function LinesHeading({ title, hint, badge, icon }: HeadingProps) {
  return (
    <View style={styles.heading}>
      <View style={styles.line}>
        {icon && <Icon name={icon} size={IconSize.xs} color={Colors.primary} />}
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {badge && <Pill label={badge} look={{ bg: Colors.badge.info.bg, fg: Colors.badge.info.text }} />}
      </View>
      {hint && <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>{hint}</Text>}
    </View>
  );
}

interface LineProps {
  line: CartLine;
  name: string;
}

function Amounts({ line, name }: LineProps) {
  return (
    <View style={styles.line}>
      <Text numberOfLines={2} style={styles.name}>
        {name}
      </Text>
      <Text style={styles.total}>{formatRupees(round2(unitPriceOf(line) * line.quantity))}</Text>
    </View>
  );
}

function UnitPrice({ line }: { line: CartLine }) {
  return <Text style={styles.price}>{`${formatRupees(unitPriceOf(line))} × ${line.quantity}`}</Text>;
}

/** A line that the kitchen has. It can't be changed here. */
export const SentLine = memo(function SentLine(props: LineProps) {
  return (
    <View style={styles.sent}>
      <Amounts {...props} />
      <UnitPrice line={props.line} />
    </View>
  );
});

/** Reads the quantity from the store: after quick taps the number on the screen can be out of date. */
function changeQuantity(line: CartLine, quantityAfter: (quantity: number) => number): void {
  void triggerHaptic('light');
  const { getActiveTableOrder, updateItemQty } = useDineInStore.getState();
  const key = dineInLineKey(line);
  const present = getActiveTableOrder()?.items.find((one) => dineInLineKey(one) === key);
  if (!present) return;
  const quantity = quantityAfter(present.quantity);
  updateItemQty(present, quantity);
  if (quantity <= 0) noteUncovered();
}

/** A line that the kitchen doesn't have yet. */
export const NewLine = memo(function NewLine({ disabled, ...props }: LineProps & { disabled: boolean }) {
  const { line, name } = props;
  const change = (quantityAfter: (quantity: number) => number) =>
    disabled ? undefined : () => changeQuantity(line, quantityAfter);
  return (
    <View style={styles.new}>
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
          style={({ pressed }) => [styles.bin, pressed && { backgroundColor: Colors.errorBg }]}
        >
          <Icon
            name="trash-outline"
            size={IconSize.sm}
            color={disabled ? Colors.disabled : Colors.badge.error.text}
          />
        </Pressable>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  heading: { gap: Space[0.5], paddingTop: Space[4], paddingBottom: Space[2] },
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  title: { ...Type.bodyMd, flexShrink: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  sent: { paddingVertical: Space[2], borderBottomWidth: Layout.divider, borderColor: Colors.divider },
  new: {
    ...Box.lg,
    gap: Space[1],
    marginBottom: Space[2],
    paddingTop: Space[2],
    paddingBottom: Space[1],
    paddingLeft: Space[3],
    paddingRight: Space[1],
  },
  name: { ...Type.bodyMd, flex: 1, color: Colors.textPrimary },
  total: {
    ...Type.bodyMd,
    paddingRight: Space[2],
    fontWeight: FontWeight.bold,
    fontVariant: ['tabular-nums'],
    color: Colors.textPrimary,
  },
  price: { ...Type.label, flex: 1, fontVariant: ['tabular-nums'], color: Colors.textMutedStrong },
  bin: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.md,
  },
});
