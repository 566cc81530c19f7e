/*
 * Draws one tab of a bar, with an icon above its label. It keeps no state: the parent says whether
 * it is active and handles the press.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { FontWeight, Space, Type } from '@/theme';
import { KitchenColors } from './colors';

interface Props {
  active: boolean;
  icon: IconName;
  label: string;
  onPress: () => void;
}

export function TabButton({ active, icon, label, onPress }: Props) {
  // Icon and label share it, so they change together.
  const color = active ? KitchenColors.activeTab : KitchenColors.mutedText;
  return (
    <Pressable role="tab" aria-selected={active} onPress={onPress} style={styles.tab}>
      <Icon name={icon} color={color} />
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: Space[0.5], minHeight: 60 },
  label: { ...Type.label, fontWeight: FontWeight.bold },
});
