import Ionicons from '@expo/vector-icons/Ionicons';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render } from '@testing-library/react-native';
import { type ReactElement, type ReactNode, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { LanguageProvider } from '@/i18n';

const phone = {
  frame: { x: 0, y: 0, width: 360, height: 800 },
  insets: { top: 24, right: 0, bottom: 16, left: 0 },
};

/** Some queries are kept for a while after their view is gone, and Jest would wait for the end of that time. */
const clients = new Set<QueryClient>();
afterAll(() => {
  for (const client of clients) client.clear();
});

function newClient(): QueryClient {
  const queries = { retry: false, gcTime: Number.POSITIVE_INFINITY };
  const client = new QueryClient({ defaultOptions: { queries } });
  clients.add(client);
  return client;
}

function Providers({ children }: { children: ReactNode }) {
  const [client] = useState(newClient);
  return (
    <SafeAreaProvider initialMetrics={phone}>
      <QueryClientProvider client={client}>
        <LanguageProvider>{children}</LanguageProvider>
      </QueryClientProvider>
    </SafeAreaProvider>
  );
}

/** Draws a view inside what the root puts around every screen, once the stored language has been read. */
export async function renderInApp(view: ReactElement) {
  // Without its font, an icon draws itself again at some later moment, and React warns of changes outside `act`.
  await Ionicons.loadFont();
  const screen = render(view, { wrapper: Providers });
  await act(async () => {});
  return screen;
}
