/*
 * Shows the inbox of the signed-in user, with a way to mark messages as read. The query only
 * triggers loading and reports its progress and failures; the rows themselves come from the
 * notification store, as do the unread count and the flag saying that something was loaded. Users
 * who may not load an inbox skip the query and see whatever the store holds, or an explanation if
 * it is empty. Opening a card marks it as read through the inbox functions, and the store then
 * drives the display.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { EmptyState } from '@/components/EmptyState';
import { HeaderButton } from '@/components/HeaderButton';
import { Icon, type IconName } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { RecordList } from '@/components/RecordList';
import { useHeaderRight } from '@/components/useHeaderRight';
import {
  loadInbox,
  markAllNotificationsRead,
  markNotificationRead,
  mayLoadInbox,
} from '@/domain/notifications/inbox';
import { type InboxNotification, useNotificationStore } from '@/domain/notifications/notificationStore';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { useAuthStore } from '@/server/session/authStore';
import { BorderRadius, Colors, FontWeight, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { textOf } from '@/utils/serverValues';
import { formatDate, parseTimestamp } from '@/utils/timeFormatter';

/**
 * The number of notifications asked for at each load. The screen has no way to ask for further
 * ones.
 */
const PAGE = 40;

/** What administrators have sent to whoever is signed in. */
export function NotificationsScreen() {
  const { notifications, unreadCount, loaded } = useNotificationStore();
  // Selects the answer, not the user, so a change to the user that leaves the permission as it is
  // causes no new render here.
  const mayLoad = useAuthStore(({ user }) => mayLoadInbox(user));
  const query = useFreshQuery({
    queryKey: ['notifications'],
    queryFn: () => loadInbox(PAGE),
    enabled: mayLoad,
    staleTime: 0,
  });
  // Without permission nothing will ever be loaded, so the state counts as known. Otherwise such a
  // user would see the list wait for an answer that never comes.
  const isKnown = loaded || !mayLoad;

  // The time of the latest failure, 0 if there was none. As the effect's dependency it changes
  // with each new failure, so a second failed refresh is reported too, while ordinary renders stay
  // quiet.
  const { errorUpdatedAt } = query;
  useEffect(() => {
    // If nothing was ever loaded, the list itself shows the failure.
    if (errorUpdatedAt > 0 && useNotificationStore.getState().loaded) {
      showToastFailure({ title: 'Could not load', subtitle: 'Check your connection.' });
    }
  }, [errorUpdatedAt]);

  // With nothing unread the value is false, which leaves the header without the button.
  useHeaderRight(
    unreadCount > 0 && <HeaderButton label="Mark all read" onPress={markAllNotificationsRead} />,
  );

  return (
    <RecordList
      load={{ ...query, data: isKnown || undefined }}
      loading="Notifications"
      rows={notifications}
      keyExtractor={entityId}
      renderItem={({ item }) => <NotificationCard notification={item} />}
      onRefresh={() => mayLoad && query.refetch()}
      empty={<NoNotifications mayLoad={mayLoad} />}
      contentContainerStyle={styles.column}
    />
  );
}

/**
 * Looked up by the type the server sends. An unlisted or absent type gets the information icon,
 * and an entry without iconColor leaves the colour to the card.
 */
const ICONS: Record<string, { icon: IconName; iconColor?: string }> = {
  warning: { icon: 'warning', iconColor: Colors.warning },
  error: { icon: 'alert-circle', iconColor: Colors.error },
  success: { icon: 'checkmark-circle', iconColor: Colors.success },
  announcement: { icon: 'megaphone' },
};

function NotificationCard({ notification }: { notification: InboxNotification }) {
  // A missing or unreadable time yields nothing usable, and the card then leaves out its time
  // line.
  const time = parseTimestamp(textOf(notification.createdAt));
  const isUnread = !notification.isRead;
  // Held per card and not stored: false cuts the message at four lines, true shows it whole.
  const [isWhole, setWhole] = useState(false);
  const open = () => {
    // Each press switches between cut and whole, but only the first one on an unread card also
    // marks it as read. Folding it again doesn't make it unread.
    setWhole(!isWhole);
    if (isUnread) markNotificationRead(entityId(notification));
  };
  return (
    <ListCard
      title={textOf(notification.title)}
      {...(ICONS[textOf(notification.type)] ?? { icon: 'information-circle' })}
      badge={isUnread && <View role="img" accessibilityLabel="Unread" style={styles.dot} />}
      onPress={open}
      style={isUnread && { backgroundColor: Colors.primarySubtle, borderColor: Colors.primaryTintBorder }}
    >
      <Text numberOfLines={isWhole ? undefined : 4} style={styles.message}>
        {textOf(notification.message)}
      </Text>
      {time && (
        <Text style={styles.time}>
          {formatDate(time, 'en-IN', { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' })}
        </Text>
      )}
    </ListCard>
  );
}

/**
 * The wording depends on the permission, since only those who may load an inbox can expect earlier
 * messages to turn up here.
 */
function NoNotifications({ mayLoad }: { mayLoad: boolean }) {
  return (
    <View style={styles.empty}>
      <Icon name="notifications-off-outline" size={48} color={Colors.textHint} />
      <EmptyState
        compact
        title="No notifications"
        subtitle={
          mayLoad
            ? 'Admin messages and alerts will appear here.'
            : 'Restaurant alerts from admin will appear here in real time.'
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 720, alignSelf: 'center' },
  dot: {
    width: 10,
    height: 10,
    marginTop: 6,
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.primary,
  },
  message: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  time: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textMutedStrong },
  empty: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
});
