import { useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { countOfItems, dineInLineKey, sumDineInLines, unitPriceOf } from '@/domain/orders/rules/cartLines';
import type { CartLine } from '@/domain/orders/types';
import { Box, Colors, FontWeight, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';

interface Props {
  visible: boolean;
  lines: readonly CartLine[];
  getLineName: (line: CartLine) => string;
  onClose: () => void;
  /** The keys of the lines on the first bill. */
  onSplit: (keys: ReadonlySet<string>) => void;
}

export const SplitBillSheet = ({ visible, ...props }: Props) => (
  <SheetFor subject={visible}>{(_, sheet) => <SplitBill {...props} {...sheet} />}</SheetFor>
);

function SplitBill({ lines, getLineName, onClose, onSplit, ...sheet }: Omit<Props, 'visible'> & SheetState) {
  const isLow = useIsLowWindow();
  const [second, setSecond] = useState<ReadonlySet<string>>(new Set());

  const isSecond = (line: CartLine) => second.has(dineInLineKey(line));
  const bills = [lines.filter((line) => !isSecond(line)), lines.filter(isSecond)] as const;
  const [first, rest] = bills;
  const isValid = first.length > 0 && rest.length > 0;
  const move = (line: CartLine) => {
    const key = dineInLineKey(line);
    const next = new Set(second);
    if (!next.delete(key)) next.add(key);
    setSecond(next);
  };

  return (
    <BottomSheet
      ownScroll
      {...sheet}
      onClose={onClose}
      title="Split bill"
      subtitle="Choose items for Bill 1 · rest stay on Bill 2"
      icon={<Icon name="git-branch-outline" color={Colors.primary} />}
      footer={
        <View style={isLow ? styles.beside : styles.below}>
          {!isValid && (
            <Text accessibilityLiveRegion="polite" style={styles.warning}>
              Select at least one item — and leave at least one for Bill 2.
            </Text>
          )}
          <Button
            label={`Split · Bill 1 ${formatRupees(sumDineInLines(first))}`}
            disabled={!isValid}
            onPress={() => onSplit(new Set(first.map(dineInLineKey)))}
          />
          {!isLow && <Button variant="ghost" label="Cancel" onPress={onClose} />}
        </View>
      }
    >
      <View style={styles.bills}>
        {bills.map((bill, place) => (
          <View
            key={place === 0 ? 'first' : 'second'}
            style={[
              styles.bill,
              isLow && styles.flat,
              place === 0 && { borderColor: Colors.primary, backgroundColor: Colors.primarySubtle },
            ]}
          >
            <Text style={[Type.label, { color: Colors.textMutedStrong }]}>{`Bill ${place + 1}`}</Text>
            <Text style={styles.amount}>{formatRupees(sumDineInLines(bill))}</Text>
            <Text style={[Type.caption, { color: Colors.textMutedStrong }]}>{countOfItems(bill.length)}</Text>
          </View>
        ))}
      </View>
      <FlatList
        data={lines}
        keyExtractor={dineInLineKey}
        style={styles.list}
        contentContainerStyle={styles.lines}
        renderItem={({ item: line }) => (
          <LineChoice
            line={line}
            name={getLineName(line)}
            isChosen={!isSecond(line)}
            onPress={() => move(line)}
          />
        )}
      />
    </BottomSheet>
  );
}

interface LineChoiceProps {
  line: CartLine;
  name: string;
  isChosen: boolean;
  onPress: () => void;
}

function LineChoice({ line, name, isChosen, onPress }: LineChoiceProps) {
  const price = `${formatRupees(unitPriceOf(line))} × ${line.quantity}`;
  const amount = formatRupees(sumDineInLines([line]));
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={name}
      aria-valuetext={`${price}, ${amount}`}
      aria-checked={isChosen}
      onPress={onPress}
      style={({ pressed }) => [styles.line, isChosen && styles.chosen, pressed && styles.pressed]}
    >
      <Icon
        name={isChosen ? 'checkbox' : 'square-outline'}
        color={isChosen ? Colors.primary : Colors.textHint}
      />
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        <Text style={[Type.label, { color: Colors.textMutedStrong }]}>{price}</Text>
      </View>
      <Text style={styles.name}>{amount}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bills: { flexDirection: 'row', gap: Space[2], paddingHorizontal: Space[5], paddingBottom: Space[3] },
  bill: { ...Box.lg, flex: 1, padding: Space[3] },
  flat: { flexDirection: 'row', alignItems: 'baseline', gap: Space[2], paddingVertical: Space[1] },
  below: { gap: Space[2] },
  beside: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: Space[3] },
  warning: { ...Type.label, flexShrink: 1, color: Colors.badge.warning.text },
  amount: { ...Type.amountSm, fontVariant: ['tabular-nums'], color: Colors.textPrimary },
  list: { flexGrow: 0, flexShrink: 1 },
  lines: { gap: Space[2], paddingHorizontal: Space[5], paddingBottom: Space[3] },
  line: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    minHeight: 56,
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
  },
  chosen: { borderColor: Colors.primaryTintBorder, backgroundColor: Colors.primarySubtle },
  texts: { flex: 1 },
  name: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  pressed: { opacity: 0.8 },
});
