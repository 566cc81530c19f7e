/*
 * Draws equally wide tabs and marks the one whose key equals `value`. It holds no selection of its
 * own: a press hands the tab's key to `onChange`, and the mark moves when the caller passes that
 * key back.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Props<Key extends string> {
  value: Key;
  /**
   * Keys must differ, as they are React's keys too. Without `activeIcon` the active tab stands out
   * by colour alone.
   */
  tabs: readonly { key: Key; label: string; icon: IconName; activeIcon?: IconName }[];
  /**
   * Called for a press on the active tab as well.
   */
  onChange: (key: Key) => void;
  /** For an area with colours of its own. */
  look?: { bar: string; active: string; idle: string };
}

/**
 * A `look` from the caller replaces this as a whole and isn't merged with it, so it has to name
 * all three colours.
 */
const LOOK = { bar: Colors.surface, active: Colors.primary, idle: Colors.textMutedStrong };

/** The tabs at the bottom of a screen that has several views of its own. */
export function TabBar<Key extends string>({ value, tabs, onChange, look = LOOK }: Props<Key>) {
  // As padding of the bar, the inset is filled with the bar's colour while the tabs stay above it.
  const { bottom } = useSafeAreaInsets();
  return (
    <View role="tablist" style={[styles.bar, { paddingBottom: bottom, backgroundColor: look.bar }]}>
      {tabs.map(({ key, label, icon, activeIcon = icon }) => {
        const isActive = key === value;
        const color = isActive ? look.active : look.idle;
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={isActive}
            onPress={() => onChange(key)}
            style={styles.tab}
          >
            <Icon name={isActive ? activeIcon : icon} color={color} />
            <Text style={[styles.label, { color }]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.border,
  },
  tab: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[0.5],
    minHeight: 60,
    paddingVertical: Space[1.5],
    paddingHorizontal: Space[1],
  },
  label: { ...Type.label, fontWeight: FontWeight.bold, textAlign: 'center' },
});
