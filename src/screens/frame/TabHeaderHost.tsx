import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PwaStatusBanners } from './PwaStatusBanners';

/**
 * The top of a tab: the banner and, below it, the tab's own bar. The free space for the status bar is here, above
 * whichever comes first; the bar adds none.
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
