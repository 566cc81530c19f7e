import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { useCartStore } from '@/domain/cart/cartStore';
import { liveHolds, useHoldOrderStore } from '@/domain/holds/holdOrderStore';
import type { HoldOrder } from '@/domain/holds/types';
import { isCartInUse } from '@/domain/preorders/drafts';
import { isSecondTap } from '@/platform/secondTap';
import { userConfirms } from '@/platform/userConfirms';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';

interface Props {
  open: boolean;
  onClose: () => void;
}

export function HeldOrdersSheet({ open, onClose }: Props) {
  const holds = liveHolds(useHoldOrderStore(({ holdOrders }) => holdOrders));

  const remove = ({ id }: HoldOrder) => {
    if (isSecondTap()) return;
    const { removeHoldOrder, getActiveHolds } = useHoldOrderStore.getState();
    removeHoldOrder(id);
    if (getActiveHolds().length === 0) onClose();
  };
  const resume = async ({ id }: HoldOrder) => {
    if (isCartInUse() && !(await askToReplace())) return;
    const order = useHoldOrderStore.getState().restoreHoldOrder(id);
    if (order) useCartStore.getState().applyHoldSnapshot(order);
    onClose();
  };
  return (
    <BottomSheet
      centred
      open={open}
      onClose={onClose}
      maxHeight={0.8}
      title="Held orders"
      subtitle="Resume a saved cart or discard it."
      footer={<Button fullWidth variant="ghost" label="Close" onPress={onClose} />}
    >
      {holds.length === 0 && <Text style={[Type.body, { color: Colors.textSecondary }]}>No held orders</Text>}
      {holds.map((hold) => (
        <View key={hold.id} style={styles.row}>
          <View style={styles.texts}>
            <Text numberOfLines={2} style={styles.name}>
              {hold.name}
            </Text>
            <Text style={[Type.label, { color: Colors.textSecondary }]}>{factsOf(hold)}</Text>
          </View>
          <View style={styles.buttons}>
            <Button size="sm" variant="ghost" label="Delete" onPress={() => remove(hold)} />
            <Button size="sm" label="Resume" onPress={() => void resume(hold)} />
          </View>
        </View>
      ))}
    </BottomSheet>
  );
}

/** The guest's name is left out if the order's name contains it. */
function factsOf({ name, orderType, customer, totalAmount }: HoldOrder): string {
  const type = orderType.replace(/\b\w/g, (letter) => letter.toUpperCase());
  const guest = customer?.name?.trim() ?? '';
  const facts = [type, !name.includes(guest) && guest, formatRupees(totalAmount)];
  return facts.filter(Boolean).join(' · ');
}

const askToReplace = () =>
  userConfirms('Replace cart?', 'Current items will be replaced by the held order.', {
    cancel: 'Cancel',
    destructive: 'Replace',
  });

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[2],
    paddingVertical: Space[2.5],
    borderBottomWidth: Layout.divider,
    borderColor: Colors.border,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 180 },
  name: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  // Far apart, because deleting can't be undone.
  buttons: { flexDirection: 'row', gap: Space[5], marginLeft: 'auto' },
});
