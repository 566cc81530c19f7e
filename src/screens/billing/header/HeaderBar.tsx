import { type ReactNode, useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { glide } from '@/components/animation';
import { Icon, type IconName } from '@/components/Icon';
import { Brand, Colors, PosIcons } from '@/theme';
import { badgeFromString, clampBadge } from './badges';

interface Props {
  chipTitle: string;
  chipPressable?: boolean;
  onChipPress?: () => void;
  modeLeadingIcon?: IconName;
  notificationCount?: number;
  onMenuPress?: () => void;
  onNotificationPress?: () => void;
  onlineOrdersBadge?: string | null;
  onOnlineOrdersPress?: () => void;
  holdOrdersBadge?: string | null;
  onHoldOrdersPress?: () => void;
  onTablePress?: () => void;
  tableBadge?: string | null;
  notificationMuted?: boolean;
  onMutePress?: () => void;
  /** Below the buttons, over the whole width. In a wide window it stands between chip and buttons. */
  bottomSlot?: ReactNode;
  compact?: boolean;
  showMenuButton?: boolean;
}

/** The dark bar above the menu. Buttons that only show a count are left out while it is 0. */
export function HeaderBar({ bottomSlot, compact = false, ...bar }: Props) {
  const isWide = useWindowDimensions().width >= WIDE;
  return (
    <View style={[styles.bar, compact && styles.compactBar]}>
      <View style={styles.row}>
        <Chip {...bar} />
        {isWide && bottomSlot ? <View style={styles.middle}>{bottomSlot}</View> : <View style={styles.gap} />}
        <Buttons {...bar} />
      </View>
      {!isWide && bottomSlot ? <View style={styles.slot}>{bottomSlot}</View> : null}
    </View>
  );
}

function Chip({
  chipTitle,
  chipPressable = false,
  onChipPress,
  modeLeadingIcon = 'storefront-outline',
}: Pick<Props, 'chipTitle' | 'chipPressable' | 'onChipPress' | 'modeLeadingIcon'>) {
  const content = (
    <>
      <Icon name={modeLeadingIcon} size={15} color={Colors.surface} />
      <Text numberOfLines={1} style={styles.chipTitle}>
        {chipTitle}
      </Text>
    </>
  );
  if (!chipPressable || !onChipPress) {
    return (
      <View accessible accessibilityLabel={chipTitle} style={styles.chip}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Outlet, ${chipTitle}`}
      android_ripple={ripple}
      hitSlop={4}
      onPress={onChipPress}
      style={styles.chip}
    >
      {content}
      <Icon name="chevron-down" size={12} color={INK} />
    </Pressable>
  );
}

function Buttons({
  notificationCount,
  onMenuPress,
  onNotificationPress,
  onlineOrdersBadge,
  onOnlineOrdersPress,
  holdOrdersBadge,
  onHoldOrdersPress,
  onTablePress,
  tableBadge,
  notificationMuted = false,
  onMutePress,
  showMenuButton = true,
}: Props) {
  const online = onOnlineOrdersPress ? badgeFromString(onlineOrdersBadge) : null;
  const holds = onHoldOrdersPress ? badgeFromString(holdOrdersBadge) : null;
  const tables = badgeFromString(tableBadge);
  const unread = clampBadge(notificationCount);
  const hasOrders = Boolean(online || holds || onTablePress);
  const hasOthers = Boolean(onMutePress || unread || showMenuButton);
  return (
    <>
      {online && (
        <HeaderIconButton
          name="globe-outline"
          badge={online}
          accessibilityLabel={`Online orders, ${online} new`}
          onPress={onOnlineOrdersPress}
        />
      )}
      {onTablePress && (
        <HeaderIconButton
          name={PosIcons.table}
          badge={tables}
          accessibilityLabel={tables ? `Tables, ${tables} pending` : 'Tables'}
          onPress={onTablePress}
        />
      )}
      {holds && (
        <HeaderIconButton
          name={PosIcons.hold}
          badge={holds}
          accessibilityLabel={`Hold orders, ${holds}`}
          onPress={onHoldOrdersPress}
        />
      )}
      {hasOrders && hasOthers && <View style={styles.divider} />}
      {onMutePress && (
        <HeaderIconButton
          name={notificationMuted ? 'volume-mute-outline' : 'volume-high-outline'}
          accessibilityLabel={notificationMuted ? 'Notifications muted' : 'Notifications on'}
          onPress={onMutePress}
        />
      )}
      {unread && (
        <HeaderIconButton
          name={PosIcons.notifications}
          badge={unread}
          accessibilityLabel={`Notifications, ${unread} unread`}
          onPress={onNotificationPress}
        />
      )}
      {showMenuButton && (
        <HeaderIconButton name={PosIcons.menu} accessibilityLabel="Menu" onPress={onMenuPress} />
      )}
    </>
  );
}

interface ButtonProps {
  name: IconName;
  badge?: string | null;
  accessibilityLabel: string;
  onPress?: () => void;
}

export function HeaderIconButton({ name, badge, accessibilityLabel, onPress }: ButtonProps) {
  const [scale] = useState(() => new Animated.Value(1));
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      android_ripple={ripple}
      hitSlop={4}
      onPress={onPress}
      onPressIn={() => glide(scale, 0.95, 70).start()}
      onPressOut={() => glide(scale, 1, 120).start()}
      style={styles.button}
    >
      {({ pressed }) => (
        <Animated.View style={[styles.circle, pressed && styles.pressed, { transform: [{ scale }] }]}>
          <Icon name={name} size={18} color={INK} />
          {badge && badge !== '0' ? (
            <View style={styles.badge}>
              <Text numberOfLines={1} allowFontScaling={false} style={styles.badgeText}>
                {badge}
              </Text>
            </View>
          ) : null}
        </Animated.View>
      )}
    </Pressable>
  );
}

/** From this width on the search has room beside the buttons. */
const WIDE = 640;
const INK = 'rgba(255, 255, 255, 0.85)';
const ripple = { color: 'rgba(255, 255, 255, 0.12)', borderless: true };

const styles = StyleSheet.create({
  bar: { gap: 6, paddingHorizontal: 8, paddingVertical: 6, backgroundColor: Brand.primaryDark },
  compactBar: { gap: 2, paddingVertical: 2 },
  // Not centred: the search in the middle can grow downwards.
  row: { flexDirection: 'row' },
  gap: { flexGrow: 1, width: 8 },
  middle: { flex: 1, justifyContent: 'center', minHeight: 44, marginHorizontal: 12 },
  slot: { width: '100%', overflow: 'hidden' },
  chip: {
    maxWidth: '46%',
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 36,
    marginVertical: 4,
    paddingHorizontal: 9,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.3)',
    borderRadius: 18,
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  chipTitle: { flexShrink: 1, fontSize: 14, lineHeight: 22, fontWeight: '700', color: Colors.textInverse },
  divider: {
    width: 1,
    height: 20,
    marginVertical: 12,
    marginHorizontal: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.3)',
  },
  button: {
    // On a small phone with all buttons, these move closer together before the chip's words are cut.
    flexShrink: 1000,
    width: 44,
    minWidth: 36,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  circle: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    backgroundColor: 'rgba(255, 255, 255, 0.1)',
  },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.24)' },
  badge: {
    position: 'absolute',
    top: -5,
    right: -4,
    minWidth: 18,
    height: 17,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderWidth: 1.5,
    borderColor: Brand.primaryDark,
    borderRadius: 9,
    backgroundColor: Colors.badge.error.text,
    pointerEvents: 'none',
  },
  badgeText: { fontSize: 9, lineHeight: 12, fontWeight: '800', color: Colors.textInverse },
});
