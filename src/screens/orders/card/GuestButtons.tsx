import { useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { putCachedOrder } from '@/domain/orders/cachedOrders';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { orderMessengerChatAllowed } from '@/domain/orders/orderMessenger';
import { readOrder } from '@/domain/orders/replies';
import { tableIdFromOrderRow } from '@/domain/orders/rules/channels';
import { pickAddOnPendingFlag } from '@/domain/orders/rules/fields';
import { changeOrderStatus } from '@/domain/orders/statusChange';
import type { PosOrder } from '@/domain/orders/types';
import { currentTexts, useTranslation } from '@/i18n';
import { sanitizeUserFacingError } from '@/server/http';
import { writeOutcome } from '@/server/offline/writeOutcome';
import { BorderRadius, FontWeight, IconSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { canAccept } from './orderFace';

/** Answers to the guest of an order: in words, and by accepting it or what he adds to it. */
export function GuestButtons({ order, onChat }: { order: PosOrder; onChat: () => void }) {
  const { t } = useTranslation();
  const { isAccepting, accept } = useAcceptance(order);
  const hasChat = orderMessengerChatAllowed(order);
  const hasAccept = isAccepting || canAccept(order);
  if (!hasChat && !hasAccept) return null;
  return (
    <View style={styles.buttons}>
      {hasChat && <ChatButton orderId={entityId(order)} onPress={onChat} />}
      {hasAccept && (
        <Button label={t.orderAcceptQr} loading={isAccepting} onPress={accept} style={styles.accept} />
      )}
    </View>
  );
}

/** The accepted order's button makes room for the next card: the second tap of a double tap would press something there. */
const DOUBLE_TAP_MS = 500;

async function accept(order: PosOrder): Promise<void> {
  const id = entityId(order);
  const result = await writeOutcome(
    changeOrderStatus({
      id,
      status: 'confirmed',
      tableId: tableIdFromOrderRow(order) || undefined,
      acceptGuestQrAddOns: pickAddOnPendingFlag(order) === true,
      idempotencyKey: `qr-accept:${id}`,
    }),
  );
  const t = currentTexts();
  if (result.outcome === 'failed') {
    const subtitle = sanitizeUserFacingError(result.error);
    showToastFailure({ title: t.tableAlertAcceptFailTitle, subtitle });
  } else if (result.outcome === 'queued') {
    showToastSuccess({ title: t.writeQueued, priority: 'high' });
  } else {
    const accepted = readOrder(result.value.data);
    if (accepted) putCachedOrder(accepted);
  }
}

function useAcceptance(order: PosOrder) {
  const isRunning = useRef(false);
  const [isAccepting, setAccepting] = useState(false);
  const run = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setAccepting(true);
    await Promise.all([accept(order), pause(DOUBLE_TAP_MS)]);
    isRunning.current = false;
    setAccepting(false);
  };
  return { isAccepting, accept: () => void run() };
}

/** Tells how many messages of the guest nobody has read. */
export function ChatButton({ orderId, onPress }: { orderId: string; onPress: () => void }) {
  const { t } = useTranslation();
  const colors = useThemeColors();
  const unread = useOrderChatStore(({ unreadFromCustomer }) => unreadFromCustomer[orderId] ?? 0);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.chat,
        {
          borderColor: unread > 0 ? colors.primary : colors.border,
          backgroundColor: pressed || unread > 0 ? colors.primarySubtle : colors.surface,
        },
      ]}
    >
      <Icon name="chatbubble-ellipses-outline" size={IconSize.sm} color={colors.primary} />
      <Text style={[styles.chatLabel, { color: colors.primary }]}>{t.orderChatOpen}</Text>
      {unread > 0 && (
        <View style={[styles.unread, { backgroundColor: colors.error }]}>
          <Text style={[styles.count, { color: colors.textInverse }]}>{unread > 99 ? '99+' : unread}</Text>
        </View>
      )}
      <Icon name="chevron-forward" size={IconSize.xs} color={colors.primary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  accept: { flex: 3 },
  chat: {
    flex: 2,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[2.5],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
  },
  chatLabel: { ...Type.bodyMd, flex: 1 },
  unread: {
    minWidth: 24,
    alignItems: 'center',
    paddingHorizontal: Space[1.5],
    borderRadius: BorderRadius.full,
  },
  count: { ...Type.label, lineHeight: 22, fontWeight: FontWeight.bold },
});
