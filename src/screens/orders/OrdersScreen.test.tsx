import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { RefreshControl } from 'react-native';
import { apiClient } from '@/server/http';
import { renderInApp } from '@/testing/renderInApp';
import { OrdersScreen } from './OrdersScreen';

const Stack = createNativeStackNavigator();

test('pulling the list down reads the orders of this morning again, too', async () => {
  // Older orders are looked for in the background, and Jest would wait for it.
  jest.useFakeTimers();
  const orders = Array.from({ length: 201 }, (_, minutes) => ({
    _id: `o${minutes}`,
    orderType: 'counter',
    status: 'completed',
    isPaid: true,
    createdAt: new Date(Date.now() - minutes * 60_000).toISOString(),
    customerName: minutes === 200 ? 'Meera' : 'Arjun',
  }));
  const none = { data: [], count: 0 };
  const answers: Record<string, (page: number) => object> = {
    '/orders/list/tab': () => ({
      hoursAgo: 24,
      counts: { 'dine-in': 0, counter: 201, qr: 0, total: 201 },
      categories: { 'dine-in': none, counter: { data: orders.slice(0, 200), count: 201 }, qr: none },
    }),
    '/orders/list': (page) => ({
      data: orders.slice((page - 1) * 200, page * 200),
      pagination: { page, pages: 2, total: 201 },
    }),
  };
  jest.spyOn(apiClient, 'get').mockImplementation(async (path, config) => {
    const { page } = Object(config?.params);
    return { data: JSON.parse(JSON.stringify(answers[path]?.(page) ?? {})) };
  });
  await renderInApp(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Orders" component={OrdersScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  fireEvent.press(await screen.findByText('All 200'));
  fireEvent.changeText(screen.getByPlaceholderText('Search order, table, item...'), 'Meera');
  await screen.findByText(/Meera/);

  orders[200]!.status = 'cancelled';
  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  await screen.findByText(/^cancelled$/i);
});
