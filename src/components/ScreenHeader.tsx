/*
 * Draws a screen's top bar with a title, an optional second line, a back button and room for
 * actions at the right. A screen either renders the bar itself and passes `onBack`, or calls the
 * hook, which hands the bar to the navigator as the route's header. The hook works out the back
 * action from the navigation state, which is why its callers can't pass one.
 */
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { HeaderButton } from './HeaderButton';

interface Props {
  title: string;
  /** The second line. */
  subtitle?: string;
  /** Without it there is no back button. */
  onBack?: () => void;
  /** `HeaderButton`s, or the button that saves. */
  right?: ReactNode;
}

/** A header with two lines, for screens where the usual title in one line isn't enough. */
export function ScreenHeader({ title, subtitle, onBack, right }: Props) {
  const { t } = useTranslation();
  // The bar reaches under the status bar and to the screen's sides, so it adds the safe area to
  // its own padding.
  const insets = useSafeAreaInsets();
  return (
    <View
      style={[
        styles.bar,
        { paddingTop: insets.top + Space[1.5], paddingLeft: insets.left, paddingRight: insets.right },
      ]}
    >
      {onBack ? (
        <HeaderButton icon="arrow-back" label={t.navBack} onPress={onBack} />
      ) : (
        <View style={styles.edge} />
      )}
      <View style={styles.texts}>
        <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
          {title}
        </Text>
        {subtitle ? <Text style={[Type.caption, { color: Colors.textSecondary }]}>{subtitle}</Text> : null}
      </View>
      <View style={styles.right}>{right}</View>
    </View>
  );
}

/** Replaces the header of the screen's route by a `ScreenHeader`. */
export function useScreenHeader({ title, subtitle, right }: Omit<Props, 'onBack'>): void {
  const navigation = useNavigation();
  // A layout effect sets the header before the screen is painted, so the navigator's usual one
  // doesn't flash first. An element for `right` that is built anew in each render runs this again
  // each time.
  useLayoutEffect(() => {
    // Asked when the effect runs, not at the press. On the first screen of a stack there is
    // nothing to go back to, and the button is left out.
    const onBack = navigation.canGoBack() ? () => navigation.goBack() : undefined;
    navigation.setOptions({
      header: () => <ScreenHeader title={title} subtitle={subtitle} onBack={onBack} right={right} />,
    });
  }, [navigation, title, subtitle, right]);
}

/**
 * `right` doesn't shrink but ends at half the bar, so wide actions can't push the title away.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[1],
    minHeight: 56,
    paddingBottom: Space[1.5],
    borderBottomWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  edge: { width: Space[3] },
  texts: { flex: 1 },
  title: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  right: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 0,
    maxWidth: '50%',
    paddingRight: Space[2],
  },
});
