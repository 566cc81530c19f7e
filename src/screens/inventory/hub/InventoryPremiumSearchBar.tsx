import type { ComponentProps } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { dialogs } from '@/platform/dialogs';
import { Box, Colors, IconSize, Space } from '@/theme';
import { InventorySearchBar } from '../kit/InventorySearchBar';

export const InventoryPremiumSearchBar = (props: ComponentProps<typeof InventorySearchBar>) => (
  <View style={styles.row}>
    <View style={styles.field}>
      <InventorySearchBar {...props} />
    </View>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Scan barcode"
      onPress={() => void dialogs.alert('Scan barcode', 'Barcode scanning for ingredients is coming soon.')}
      style={({ pressed }) => [styles.scan, pressed && styles.pressed]}
    >
      <Icon name="barcode-outline" size={IconSize.md} color={Colors.primary} />
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: Space[1] },
  field: { flex: 1 },
  scan: { ...Box.md, width: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { backgroundColor: Colors.surfaceMuted },
});
