import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Colors } from '@/theme';

/** The area below the header. Lists and pages keep their own distance from the lower edge. */
export function InventoryScreenShell({ children }: { children: ReactNode }) {
  const { left, right } = useSafeAreaInsets();
  return (
    <View style={{ flex: 1, paddingLeft: left, paddingRight: right, backgroundColor: Colors.background }}>
      {children}
    </View>
  );
}
