import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import {
  ActivityIndicator,
  FlatList,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  useWindowDimensions,
  View,
} from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { keepsFocus, messageField } from '@/components/browserControls';
import { ErrorState } from '@/components/ErrorState';
import { Icon } from '@/components/Icon';
import { Initials } from '@/components/Initials';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { orderMessagesQuery, sendTypedMessage, typeMessage } from '@/domain/orders/orderChat';
import { type OrderChatMessage, useOrderChatStore } from '@/domain/orders/orderChatStore';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontSize, IconSize, Layout, Space, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { formatDate, parseTimestamp } from '@/utils/timeFormatter';

interface Props {
  visible: boolean;
  orderId: string;
  /** Says which order the chat is about. */
  title: string;
  customerName?: string;
  onClose: () => void;
}

/** The chat with the guest of an order, who reads it on his own phone. */
export function OrderChatSheet({ visible, orderId, title, customerName, onClose }: Props) {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  useReadChat(visible ? orderId : '');
  return (
    <BottomSheet
      open={visible && orderId !== ''}
      onClose={onClose}
      title={t.orderChatTitle}
      subtitle={title}
      icon={<Icon name="chatbubbles-outline" color={Colors.primary} />}
      ownScroll
      maxHeight={0.94}
      footer={<Composer orderId={orderId} />}
    >
      {/* The sheet's greatest height, so that it doesn't grow with each message. */}
      <View style={[styles.body, { height }]}>
        <Messages orderId={orderId} guest={customerName?.trim() || t.orderChatGuest} />
      </View>
    </BottomSheet>
  );
}

/** Marks the messages as read while the chat is open. */
function useReadChat(orderId: string): void {
  useEffect(() => {
    if (!orderId) return undefined;
    const { setFocusedOrderChatId, clearCustomerUnread } = useOrderChatStore.getState();
    setFocusedOrderChatId(orderId);
    clearCustomerUnread(orderId);
    return () => setFocusedOrderChatId(null);
  }, [orderId]);
}

function Messages({ orderId, guest }: { orderId: string; guest: string }) {
  const { t } = useTranslation();
  const { data: messages, isError, refetch } = useQuery(orderMessagesQuery(orderId));
  const list = useRef<FlatList>(null);
  const newestId = messages?.at(-1)?._id;
  useEffect(() => {
    if (newestId) list.current?.scrollToOffset({ offset: 0, animated: true });
  }, [newestId]);

  if (!messages) {
    return isError ? (
      <ErrorState
        title={t.orderChatLoadFail}
        retryLabel={t.retry}
        onRetry={() => void refetch()}
        style={styles.state}
      />
    ) : (
      <ActivityIndicator size="large" color={Colors.primary} style={styles.state} />
    );
  }
  if (messages.length === 0) {
    return (
      <View style={[styles.state, styles.empty]}>
        <Icon name="chatbubble-ellipses-outline" size={IconSize.xl} color={Colors.textHint} />
        <Text style={[Type.h3, { color: Colors.textPrimary }]}>{t.orderChatEmpty}</Text>
        <Text style={styles.hint}>{t.orderChatEmptyHint}</Text>
      </View>
    );
  }
  return (
    <FlatList
      ref={list}
      // An inverted list starts at the newest message and needn't draw all older ones first.
      inverted
      data={[...messages].reverse()}
      keyExtractor={(message, place) => message._id || `message-${messages.length - place}`}
      renderItem={({ item }) => <Message message={item} guest={guest} />}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.messages}
    />
  );
}

function timeOf({ createdAt }: OrderChatMessage): string {
  const date = parseTimestamp(createdAt);
  return date ? formatDate(date, 'en-IN', { hour: '2-digit', minute: '2-digit', hour12: true }) : '';
}

function Message({ message, guest }: { message: OrderChatMessage; guest: string }) {
  const { t } = useTranslation();
  const isOurs = message.sender === 'owner' || message.sender === 'staff';
  return (
    <View style={[styles.message, isOurs && styles.ours]}>
      {!isOurs && <Initials size={32} letters={firstLetters(guest, 1).toUpperCase()} />}
      <View style={[styles.words, isOurs && styles.ourWords]}>
        <View style={[styles.bubble, { backgroundColor: isOurs ? Colors.primary : Colors.surfaceMuted }]}>
          <Text selectable style={[Type.bodyMd, { color: isOurs ? Colors.textInverse : Colors.textPrimary }]}>
            {message.message}
          </Text>
        </View>
        <Text style={[Type.caption, { color: Colors.textSecondary }]}>
          {isOurs ? t.orderChatYou : guest} · {timeOf(message)}
        </Text>
      </View>
    </View>
  );
}

const LONGEST = 1000;

function Composer({ orderId }: { orderId: string }) {
  const { t } = useTranslation();
  const draft = useOrderChatStore(({ drafts }) => drafts[orderId]);
  const isSending = draft?.isSending === true;
  const canSend = !isSending && (draft?.text ?? '').trim() !== '';
  const send = async () => {
    if (!(await sendTypedMessage(orderId)))
      showToastFailure({ title: t.orderChatSendFail, durationMs: 2_200 });
  };
  return (
    <View style={styles.composer}>
      <TextInput
        multiline
        {...messageField(() => void send())}
        maxLength={LONGEST}
        returnKeyType="send"
        value={draft?.text ?? ''}
        onChangeText={(text) => typeMessage(orderId, text)}
        placeholder={t.orderChatPlaceholder}
        placeholderTextColor={Colors.textSecondary}
        accessibilityLabel={t.orderChatPlaceholder}
        style={styles.input}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t.orderChatSend}
        aria-busy={isSending}
        disabled={!canSend}
        onPress={() => void send()}
        {...keepsFocus}
        style={({ pressed }) => [
          styles.send,
          { backgroundColor: pressed ? Colors.primaryPressed : Colors.primary },
          !canSend && !isSending && styles.off,
        ]}
      >
        {isSending ? (
          <ActivityIndicator size="small" color={Colors.textInverse} />
        ) : (
          <Icon name="send" size={IconSize.sm} color={Colors.textInverse} />
        )}
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flexShrink: 1 },
  state: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  empty: { gap: Space[2], paddingHorizontal: Space[6] },
  hint: { ...Type.body, textAlign: 'center', color: Colors.textSecondary },
  messages: { gap: Space[3], paddingHorizontal: Space[4], paddingVertical: Space[3] },
  message: { flexDirection: 'row', gap: Space[2] },
  ours: { justifyContent: 'flex-end' },
  words: { flexShrink: 1, maxWidth: '80%', gap: Space[0.5] },
  ourWords: { alignItems: 'flex-end' },
  bubble: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingVertical: Space[2],
    paddingHorizontal: Space[3],
    borderRadius: BorderRadius.lg,
  },
  composer: { flexDirection: 'row', alignItems: 'flex-end', gap: Space[2] },
  input: {
    ...Type.bodyLg,
    flex: 1,
    minWidth: 0,
    minHeight: Layout.minTapTarget,
    maxHeight: 120,
    paddingVertical: Space[2.5],
    paddingHorizontal: Space[4],
    fontSize: FontSize.lg,
    borderWidth: Layout.divider,
    borderRadius: Layout.minTapTarget / 2,
    color: Colors.textPrimary,
    borderColor: Colors.borderStrong,
    outlineColor: Colors.primary,
  },
  send: {
    width: Layout.minTapTarget,
    height: Layout.minTapTarget,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.full,
  },
  off: { opacity: 0.45 },
});
