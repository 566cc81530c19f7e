/*
 * Runs the signed-in navigator in a real container and drives it through `navigationRef`, as code
 * outside the screens does. `start` draws the app and `open` then goes to a screen by name, so
 * `start` has to come first. The tests put users and counts straight into the stores, which
 * outlive a test; those that set a user therefore take it away at the end.
 */
import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { navigateIfReady, navigationRef } from '@/screens/navigationRef';
import type { AppRoute } from '@/screens/routes';
import { apiClient } from '@/server/http/client';
import { useAuthStore } from '@/server/session/authStore';
import { renderInApp } from '@/testing/renderInApp';
import { AppStackNavigator } from './AppStackNavigator';

/**
 * Waits inside `act` until the navigation has settled, then returns the options of the screen now
 * on top, where its title can be read.
 */
const open = async (name: AppRoute, params?: object) => {
  await act(async () => navigateIfReady(name, params));
  return navigationRef.getCurrentOptions() as { title?: string };
};
const start = () =>
  renderInApp(
    <NavigationContainer ref={navigationRef}>
      <AppStackNavigator />
    </NavigationContainer>,
  );

beforeEach(() => sandbox.reset());

test('"Main" leads back to the one set of tabs, from wherever', async () => {
  await start();
  await open('VendorList');
  await open('VendorForm');
  await open('Main', { screen: 'Orders' });
  // Going to "Main" must drop both vendor screens rather than lay a second set of tabs above them.
  // With a second set the root would hold four routes.
  expect(navigationRef.getRootState()?.routes).toHaveLength(1);
  expect(navigationRef.getCurrentRoute()?.name).toBe('Orders');
  expect(screen.getByRole('button', { name: 'Orders', selected: true })).toBeTruthy();

  // Presses the real tab button, so the way from `AppTabBar` to the navigator is covered too.
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Reports' })));
  expect(navigationRef.getCurrentRoute()?.name).toBe('Reports');
});

test('a screen is named by what it was opened for, in the language of the app', async () => {
  const restaurant = { settings: { rawMaterialManagement: { enabled: true } } };
  useAuthStore.setState({ user: { _id: 'u1', role: 'owner', restaurant } });
  await start();
  expect(await open('VendorForm', { vendorId: 'v1' })).toMatchObject({ title: 'Edit vendor' });
  expect(await open('RawMaterialForm')).toMatchObject({ title: 'Add ingredient' });
  // The second `start` uses the same `navigationRef`, so the first container has to go before it.
  screen.unmount();

  // Stored before the app is drawn anew, so that the new start finds Hindi as its language.
  await storage.setItem('tavolex_app_language', 'hi');
  await start();
  expect(await open('Profile')).toMatchObject({ title: 'प्रोफाइल' });
  // This title stays English although the app now runs in Hindi.
  expect(await open('SecuritySettings')).toMatchObject({ title: 'Security & App Lock' });
  expect(screen.getByRole('switch', { name: 'App Lock' })).toBeTruthy();
  act(() => useAuthStore.setState({ user: null }));
});

test('a screen that is not for everybody asks the server nothing for others', async () => {
  const get = jest.spyOn(apiClient, 'get').mockRejectedValue(new Error('nobody there'));
  // Counts the calls for this one path, since other parts of the app may use the same client.
  const askedFor = () => get.mock.calls.filter(([path]) => path === '/restaurant/online-ordering').length;
  useAuthStore.setState({ user: { _id: 'u1', role: 'staff' } });
  await start();
  await open('DeliverySettings');
  await waitFor(() => screen.getByText('Delivery Settings is for owners and admins'));
  expect(askedFor()).toBe(0);
  // Changing the role is enough: the gate opens on the screen that already stands there, and only
  // then does the request go out.
  act(() => useAuthStore.setState({ user: { _id: 'u1', role: 'owner' } }));
  await waitFor(() => expect(askedFor()).toBe(1));
  act(() => useAuthStore.setState({ user: null }));
});

test.each([
  [0, null],
  [99, '99'],
  [100, '99+'],
])('%i waiting guests show %p', async (count, badge) => {
  usePosUiStore.getState().setGuestQrPendingCount(count);
  await start();
  // The badge holds a number up to 99 and a string above. So '99' is compared as 99, while '99+'
  // isn't a number and stays as it is; with no guests both sides are null. The pattern finds texts
  // made of digits and an optional plus.
  expect(screen.queryByText(/^\d+\+?$/)?.props.children ?? null).toEqual(badge && (Number(badge) || badge));
});
