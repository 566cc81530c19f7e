import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PwaStatusBanners } from './PwaStatusBanners';

/**
 * The top of a tab: the offline strip, and below it the tab's own bar. The room for the status bar is added here,
 * above whichever of them comes first, so the bar must not add it again.
 */
export function TabHeaderHost({ children }: { children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={{ width: '100%', flexGrow: 0, paddingTop: top }}>
      <PwaStatusBanners />
      {children}
    </View>
  );
}
