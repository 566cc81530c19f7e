import Ionicons from '@expo/vector-icons/Ionicons';
import { act, render } from '@testing-library/react-native';
import type { ReactElement, ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { LanguageProvider } from '@/i18n';

const phone = {
  frame: { x: 0, y: 0, width: 360, height: 800 },
  insets: { top: 24, right: 0, bottom: 16, left: 0 },
};

function Providers({ children }: { children: ReactNode }) {
  return (
    <SafeAreaProvider initialMetrics={phone}>
      <LanguageProvider>{children}</LanguageProvider>
    </SafeAreaProvider>
  );
}

/** For tests: draws a view inside what the root puts around every screen, once the stored language has been read. */
export async function renderInApp(view: ReactElement) {
  // Else each icon draws itself again at some later moment, which React reports.
  await Ionicons.loadFont();
  const screen = render(view, { wrapper: Providers });
  await act(async () => {});
  return screen;
}
