/*
 * Runs the real sign-in navigator and checks which messages stand above the forms. Events and
 * store changes play the server's part, and the presses go through the same buttons that a user
 * has.
 */
import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { AuthStackNavigator } from '@/app/navigation/AuthStackNavigator';
import { useOfflineStore } from '@/domain/checkout/offlineStore';
import type { OfflineOrderEntry } from '@/domain/checkout/types';
import { emitAuthEvent } from '@/server/session/authEvents';
import { useAuthStore } from '@/server/session/authStore';
import { renderInApp } from '@/testing/renderInApp';

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * A new face of the screen takes no touch until the double tap time is over, so each press on one
 * needs this wait first. It works only with fake timers.
 */
const passDoubleTap = () => act(() => jest.advanceTimersByTimeAsync(400));

test('signing up begins without the mistake of signing in, and goes on in the next field', async () => {
  jest.useFakeTimers();
  await renderInApp(
    <NavigationContainer>
      <AuthStackNavigator />
    </NavigationContainer>,
  );
  act(() => emitAuthEvent({ type: 'SESSION_EXPIRED', state: 'SESSION_EXPIRED', accessToken: null, at: 0 }));
  expect(screen.getByText(/session has ended/)).toBeTruthy();
  // An error in the store takes the place of the notice about the ended session.
  act(() => useAuthStore.setState({ error: 'E-mail or password is wrong.' }));
  expect(screen.getByText('E-mail or password is wrong.')).toBeTruthy();
  await passDoubleTap();
  press('Create Account');
  // Two rules at once: the change of mode clears the store's error, and the notice shows only
  // while signing in.
  expect(screen.queryAllByText(/E-mail or password is wrong|session has ended/)).toHaveLength(0);

  await passDoubleTap();
  fireEvent.changeText(screen.getByLabelText('Restaurant name'), 'Rasoi');
  press('Continue signup');
  expect(screen.getByLabelText('Mobile number').props.autoFocus).toBe(true);
});

test('a session that the server ends tells of the sales that only this device has', async () => {
  // The cast allows an entry with just the fields given here.
  useOfflineStore.setState({ offlineOrders: [{ id: 'sale-1', status: 'pending' } as OfflineOrderEntry] });
  await renderInApp(
    <NavigationContainer>
      <AuthStackNavigator />
    </NavigationContainer>,
  );
  act(() => emitAuthEvent({ type: 'SESSION_EXPIRED', state: 'SESSION_EXPIRED', accessToken: null, at: 0 }));
  // The 1 is the sale put into the store above.
  expect(screen.getByText(/session has ended.* only this device has: 1\./)).toBeTruthy();
});
