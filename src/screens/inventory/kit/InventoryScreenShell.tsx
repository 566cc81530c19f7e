import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Colors } from '@/theme';

/** Around what is below the header. Lists and pages keep clear of the lower edge by themselves. */
export function InventoryScreenShell({ children }: { children: ReactNode }) {
  const { left, right } = useSafeAreaInsets();
  return (
    <View style={{ flex: 1, paddingLeft: left, paddingRight: right, backgroundColor: Colors.background }}>
      {children}
    </View>
  );
}
