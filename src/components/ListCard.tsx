import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { BorderRadius, Box, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props {
  title: string;
  meta?: string;
  amount?: string;
  amountColor?: string;
  icon?: IconName;
  iconColor?: string;
  /** Stands in the icon's place: `Initials`, a picture. */
  leading?: ReactNode;
  /** At the right of the title: `Pill`, `Badge`. */
  badge?: ReactNode;
  /** Further lines. A press on them counts as a press on the card. */
  children?: ReactNode;
  /** Buttons. A press beside them doesn't press the card. */
  footer?: ReactNode;
  onPress?: () => void;
  /** Says what a press does, where the card's texts don't. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
}

export function ListCard({ footer, onPress, accessibilityLabel, style, ...record }: Props) {
  return (
    <View style={[styles.card, style]}>
      {onPress ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={accessibilityLabel}
          onPress={onPress}
          style={({ pressed }) => [styles.body, pressed && { backgroundColor: Colors.surfaceMuted }]}
        >
          <Content {...record} />
        </Pressable>
      ) : (
        <View style={styles.body}>
          <Content {...record} />
        </View>
      )}
      {footer ? <View style={styles.footer}>{footer}</View> : null}
    </View>
  );
}

function Content({
  title,
  meta,
  amount,
  amountColor,
  icon,
  iconColor,
  leading,
  badge,
  children,
}: Omit<Props, 'footer' | 'onPress' | 'accessibilityLabel' | 'style'>) {
  return (
    <>
      {leading ?? (icon && <TintedIcon name={icon} color={iconColor ?? Colors.primary} />)}
      <View style={styles.texts}>
        <View style={styles.head}>
          <Text style={styles.title}>{title}</Text>
          {badge ? <View style={styles.badge}>{badge}</View> : null}
        </View>
        {meta ? <Text style={styles.meta}>{meta}</Text> : null}
        {amount ? (
          <Text style={[styles.amount, { color: amountColor ?? Colors.primary }]}>{amount}</Text>
        ) : null}
        {children}
      </View>
    </>
  );
}

/** An icon on a faint circle of its colour. */
function TintedIcon({ name, color }: { name: IconName; color: string }) {
  return (
    <View style={styles.icon}>
      <View style={[styles.tint, { backgroundColor: color }]} />
      <Icon name={name} size={IconSize.sm} color={color} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...Box.lg, overflow: 'hidden' },
  body: { flexDirection: 'row', gap: Space[3], padding: Layout.cardPadding },
  icon: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  tint: { ...StyleSheet.absoluteFill, borderRadius: BorderRadius.full, opacity: 0.12 },
  texts: { flex: 1, gap: Space[1] },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[2] },
  title: { ...Type.bodyMd, flex: 1, minWidth: 0, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  badge: { flexShrink: 0, justifyContent: 'center', maxWidth: '50%', minHeight: Type.bodyMd.lineHeight },
  meta: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  amount: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: Space[2],
    paddingHorizontal: Layout.cardPadding,
    paddingVertical: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
});
