/*
 * Draws the row of guest actions on an order's card: a chat button with the number of unread
 * messages, and a button that accepts. Either can be missing, and with neither there is no row at
 * all. Accepting runs as a single job whose state keeps the button in place and loading until the
 * job ends. Chat is left to the caller through `onChat`.
 */
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useOneJob } from '@/components/useOneJob';
import { useOrderChatStore } from '@/domain/orders/orderChatStore';
import { orderMessengerChatAllowed } from '@/domain/orders/orderMessenger';
import { pickAddOnPendingFlag } from '@/domain/orders/rules/fields';
import type { PosOrder } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { DOUBLE_TAP_MS } from '@/platform/secondTap';
import { BorderRadius, Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { acceptFromCard } from './acceptFromCard';
import { canAccept } from './orderFace';

/** Buttons to chat with the order's guest, and to accept the order or the dishes that the guest adds. */
export function GuestButtons({ order, onChat }: { order: PosOrder; onChat: () => void }) {
  const { t } = useTranslation();
  const { isAccepting, accept } = useAcceptance(order);
  const hasChat = orderMessengerChatAllowed(order);
  // A running job counts by itself, because the order may stop being acceptable while its button
  // still has to stay.
  const hasAccept = isAccepting || canAccept(order);
  // Everything that changes what a tap would accept goes into this text. With the add-on flag
  // true, version 3 gives "true true 3" and version 4 gives "true true 4", which is a new meaning
  // even though the button looks the same.
  const meaning = `${hasAccept} ${pickAddOnPendingFlag(order)} ${order.version}`;
  const steady = useSteadyTaps(meaning, entityId(order));
  // This return has to stay below the hooks, as React needs the same hooks to run at each drawing.
  if (!hasChat && !hasAccept) return null;
  return (
    <View style={styles.buttons}>
      {hasChat && <ChatButton orderId={entityId(order)} onPress={onChat} />}
      {hasAccept && (
        <Animated.View style={[styles.accept, steady.look]}>
          <Button label={t.orderAcceptQr} loading={isAccepting} onPress={steady(accept)} />
        </Animated.View>
      )}
    </View>
  );
}

function useAcceptance(order: PosOrder) {
  const { job, run } = useOneJob<'accept'>();
  // When the button goes, the next card moves up. So it stays for the time of a double tap, or the second tap would
  // press something on that card.
  const slowly = () => Promise.all([acceptFromCard(order), pause(DOUBLE_TAP_MS)]);
  // The job ends when both promises of `slowly` have resolved: a quick acceptance still lasts
  // `DOUBLE_TAP_MS`, a slower one as long as it takes.
  return { isAccepting: job !== null, accept: () => void run('accept', slowly) };
}

function ChatButton({ orderId, onPress }: { orderId: string; onPress: () => void }) {
  const { t } = useTranslation();
  // An order without an entry counts as 0, which leaves out both the highlight and the number. 99
  // is shown as it is, 100 as "99+".
  const unread = useOrderChatStore(({ unreadFromCustomer }) => unreadFromCustomer[orderId] ?? 0);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.chat,
        unread > 0 && { borderColor: Colors.primary },
        (pressed || unread > 0) && { backgroundColor: Colors.primarySubtle },
      ]}
    >
      <Icon name="chatbubble-ellipses-outline" size={IconSize.sm} color={Colors.primary} />
      <Text style={styles.chatLabel}>{t.orderChatOpen}</Text>
      {unread > 0 && (
        <View style={styles.unread}>
          <Text style={styles.count}>{unread > 99 ? '99+' : unread}</Text>
        </View>
      )}
      <Icon name="chevron-forward" size={IconSize.xs} color={Colors.primary} />
    </Pressable>
  );
}

/**
 * With both buttons the row is shared 3 to 2 in favour of accepting; a button that stands alone
 * fills it.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: Space[2] },
  accept: { flex: 3 },
  chat: {
    ...Box.md,
    flex: 2,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1.5],
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[2.5],
  },
  chatLabel: { ...Type.bodyMd, flex: 1, color: Colors.primary },
  unread: {
    minWidth: 24,
    alignItems: 'center',
    paddingHorizontal: Space[1.5],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.error,
  },
  count: { ...Type.label, lineHeight: 22, fontWeight: FontWeight.bold, color: Colors.textInverse },
});
