import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { navigateIfReady, navigationRef } from '@/screens/navigationRef';
import type { AppRoute } from '@/screens/routes';
import { renderInApp } from '@/testing/renderInApp';
import { AppStackNavigator } from './AppStackNavigator';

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
  expect(navigationRef.getRootState()?.routes).toHaveLength(1);
  expect(navigationRef.getCurrentRoute()?.name).toBe('Orders');
  expect(screen.getByRole('button', { name: 'Orders', selected: true })).toBeTruthy();

  fireEvent.press(screen.getByRole('button', { name: 'Reports' }));
  expect(navigationRef.getCurrentRoute()?.name).toBe('Reports');
});

test('a screen is named by what it was opened for, in the language of the app', async () => {
  await start();
  expect(await open('VendorForm', { vendorId: 'v1' })).toMatchObject({ title: 'Edit vendor' });
  expect(await open('RawMaterialForm')).toMatchObject({ title: 'Add ingredient' });
  screen.unmount();

  await storage.setItem('tavolex_app_language', 'hi');
  await start();
  expect(await open('Profile')).toMatchObject({ title: 'प्रोफाइल' });
  expect(await open('SecuritySettings')).toMatchObject({ title: 'Security & App Lock' });
  expect(screen.getByRole('switch', { name: 'App Lock' })).toBeTruthy();
});

test.each([
  [0, null],
  [99, '99'],
  [100, '99+'],
])('%i waiting guests show %p', async (count, badge) => {
  usePosUiStore.getState().setGuestQrPendingCount(count);
  await start();
  expect(screen.queryByText(/^\d+\+?$/)?.props.children ?? null).toEqual(badge && (Number(badge) || badge));
});
