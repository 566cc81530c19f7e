import { useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { OptionRow } from '@/components/OptionRow';
import { useIsLowWindow } from '@/components/useTabletLayout';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { useCartStore } from '@/domain/cart/cartStore';
import type { CartOrderType } from '@/domain/cart/types';
import { beginNewPreOrderSlot } from '@/domain/preorders/drafts';
import { fulfillmentTypeLabel } from '@/domain/preorders/fulfillment';
import { formatMsg, useTranslation } from '@/i18n';
import { holdPreOrder } from '@/screens/checkout/cartSteps';
import { navigateAppStack } from '@/screens/navigationRef';
import { Colors, Layout, Space, Type } from '@/theme';
import { ORDER_TYPE_OPTIONS } from './orderTypeOptions';

interface Props {
  open: boolean;
  onClose: () => void;
  draftCount: number;
  onOpenWizard: () => void;
}

export function OrderTypeSheet({ open, onClose, draftCount, onOpenWizard }: Props) {
  const orderType = useCartStore((cart) => cart.orderType);
  const isLow = useIsLowWindow();
  /** What follows when this sheet has left the screen: mostly the next sheet. */
  const next = useRef<(() => void) | null>(null);
  const leave = (then: () => void) => {
    next.current = then;
    onClose();
  };
  const choose = (key: CartOrderType) => {
    if (key === 'dine-in') holdPreOrder();
    useCartStore.getState().setOrderType(key);
    leave(() => {
      if (key === 'dine-in') usePosUiStore.getState().openTablePicker();
      if (key === 'pre-order') onOpenWizard();
    });
  };
  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      onClosed={() => {
        next.current?.();
        next.current = null;
      }}
      title="Order type"
      subtitle="How are you serving?"
      // On a phone on its side "Cancel" would push a choice out of sight. The cross in the corner closes the sheet
      // too.
      footer={!isLow && <Button fullWidth variant="ghost" label="Cancel" onPress={onClose} />}
    >
      {ORDER_TYPE_OPTIONS.map(({ key, ...option }) => (
        <OptionRow key={key} {...option} selected={key === orderType} onPress={() => choose(key)} />
      ))}
      {orderType === 'pre-order' && (
        <PreOrderTools draftCount={draftCount} leave={leave} onOpenWizard={onOpenWizard} />
      )}
    </BottomSheet>
  );
}

interface ToolsProps extends Pick<Props, 'draftCount' | 'onOpenWizard'> {
  leave: (then: () => void) => void;
}

function PreOrderTools({ draftCount, leave, onOpenWizard }: ToolsProps) {
  const { t } = useTranslation();
  const isSetUp = useCartStore((cart) => cart.preOrderSetupComplete);
  const customer = useCartStore((cart) => cart.customer?.name?.trim()) || 'Customer';
  const fulfillment = useCartStore((cart) => fulfillmentTypeLabel(cart.preOrderFulfillmentType));
  const hint = [Type.label, { color: Colors.textSecondary }];
  return (
    <View style={styles.tools}>
      <Text style={hint}>{t.preordersModeHint}</Text>
      {draftCount > 0 && (
        <Text style={hint}>{formatMsg(t.preordersDraftCountHint, { count: draftCount })}</Text>
      )}
      <Button fullWidth label={t.preordersNewAnotherTime} onPress={() => leave(beginNewPreOrderSlot)} />
      <Button
        fullWidth
        variant="secondary"
        label={isSetUp ? `Edit · ${customer} · ${fulfillment}` : 'Set up customer & schedule'}
        onPress={() => leave(onOpenWizard)}
      />
      <Button
        fullWidth
        variant="ghost"
        label={t.preordersViewAll}
        onPress={() => leave(() => navigateAppStack('PreordersList'))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  tools: { gap: Space[2], paddingTop: Space[3], borderTopWidth: Layout.divider, borderColor: Colors.divider },
});
