/*
 * Draws the two hub tabs with a bar below that springs to the chosen one. The parent owns the
 * choice: a press only calls `onChange`, and the bar moves once the new `tab` comes back. The
 * bar's place is an animated number from 0 (orders) to 1 (bills), turned into pixels with the
 * measured width of the row.
 */
import { useEffect, useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { NATIVE_DRIVER } from '@/components/animation';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';

export type HubTab = 'orders' | 'bills';

interface Props {
  tab: HubTab;
  onChange: (tab: HubTab) => void;
  ordersLabel: string;
  billsLabel: string;
  /** How many are loaded, as `soFar` writes it; missing before the first are. */
  ordersCount: string | undefined;
  /**
   * As `ordersCount`, for bills. When undefined, the label stands without brackets.
   */
  billsCount: string | undefined;
}

export function ProcurementAnimatedTabs(props: Props) {
  const { tab, onChange, ordersLabel, billsLabel, ordersCount, billsCount } = props;
  // Stays 0 until the first layout. The bar isn't drawn before that, since its travel can't be
  // worked out yet.
  const [width, setWidth] = useState(0);
  const place = tab === 'orders' ? 0 : 1;
  // The initializer function runs once, so one `Animated.Value` lives through all renders. It
  // starts at the current tab, so the bar doesn't slide in on mount.
  const [position] = useState(() => new Animated.Value(place));
  useEffect(() => {
    const move = Animated.spring(position, {
      toValue: place,
      friction: 9,
      tension: 120,
      useNativeDriver: NATIVE_DRIVER,
    });
    move.start();
    // Stops the running spring when the tab changes again or the component unmounts; the next
    // spring then starts from where the bar has got to.
    return () => move.stop();
  }, [position, place]);
  // Half the row is one tab: at a width of 360, bills puts the bar at 180 and halfway through the
  // move it is at 90. The range, the halving and the bar's 50% width all assume two tabs, so a
  // third needs changes in each.
  const translateX = position.interpolate({ inputRange: [0, 1], outputRange: [0, width / 2] });
  const tabs = [
    { key: 'orders', label: ordersLabel, count: ordersCount },
    { key: 'bills', label: billsLabel, count: billsCount },
  ] as const;
  return (
    <View
      role="tablist"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.tabs}
    >
      {tabs.map(({ key, label, count }) => {
        const isChosen = key === tab;
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={isChosen}
            onPress={() => onChange(key)}
            style={({ pressed }) => [styles.tab, pressed && styles.pressed]}
          >
            <Text style={[styles.label, isChosen && styles.chosen]}>
              {label}
              {count !== undefined && <Text style={isChosen && styles.count}> ({count})</Text>}
            </Text>
          </Pressable>
        );
      })}
      {width > 0 && <Animated.View style={[styles.bar, { transform: [{ translateX }] }]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', borderBottomWidth: Layout.divider, borderColor: Colors.border },
  tab: { flex: 1, minHeight: Layout.minTapTarget, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
  label: { ...Type.bodyMd, paddingVertical: Space[2], textAlign: 'center', color: Colors.textSecondary },
  chosen: { fontWeight: FontWeight.bold, color: Colors.textPrimary },
  count: { color: Colors.primary },
  bar: {
    position: 'absolute',
    left: 0,
    bottom: -1,
    width: '50%',
    height: 2,
    backgroundColor: Colors.primary,
  },
});
