/*
 * Runs the security settings through their switches, options and PIN form, with the real lock
 * store on top of the sandbox's storage. The first test goes from no PIN to a lock and back again;
 * the second makes storage fail and checks that the earlier settings still hold.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { verifyAppPin } from '@/domain/appLock/pin';
import { sandbox } from '@/platform/sandbox';
import { renderInApp } from '@/testing/renderInApp';
import { SecuritySettingsScreen } from './SecuritySettingsScreen';

const press = (role: 'button' | 'switch' | 'radio', name: string) =>
  act(async () => fireEvent.press(screen.getByRole(role, { name })));
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
/**
 * True only for a switch that is on. One that is off and one that is missing both give false.
 */
const isOn = () => screen.queryByRole('switch', { name: 'App Lock', checked: true }) !== null;

// The store is replaced before the screen is rendered, so no PIN or setting is carried over from
// the test before.
beforeEach(async () => {
  sandbox.reset();
  useAppLockStore.setState(useAppLockStore.getInitialState(), true);
  await renderInApp(<SecuritySettingsScreen />);
});

test('from no PIN to a lock, and back', async () => {
  // Without a PIN the switch opens the form and stays off. Saving the PIN turns it on.
  await press('switch', 'App Lock');
  expect(isOn()).toBe(false);
  type('Enter PIN', '25a');
  await press('button', 'Save PIN');
  expect(screen.getByText('PIN must be 4 digits.')).toBeTruthy();
  // The field cuts this to "2580", so the length is right and the comparison with "2581" is what
  // fails.
  type('Enter PIN', '25801');
  type('Confirm PIN', '2581');
  await press('button', 'Save PIN');
  expect(screen.getByText('PINs do not match.')).toBeTruthy();
  type('Confirm PIN', '2580');
  // This press isn't awaited, so the next one meets a save that is still running. Only one PIN
  // hash may be written.
  fireEvent.press(screen.getByRole('button', { name: 'Save PIN' }));
  await press('button', 'Save PIN');
  const stored = sandbox.calls.filter(({ name }) => name === 'secureStore.set').map(({ args }) => args[0]);
  expect(stored.filter((key) => key === 'tavolex.applock.pinHash.v1')).toHaveLength(1);
  expect(isOn()).toBe(true);
  expect(await verifyAppPin('2580')).toBe(true);

  await press('switch', 'App Lock');
  expect(isOn()).toBe(false);
  // Answers the confirmation in advance, as the dialog opens during the next press.
  sandbox.set('dialogs.answer', 'Remove');
  await press('button', 'Remove PIN');
  expect(screen.queryByRole('button', { name: 'Change PIN' })).toBeNull();
});

test('what the device cannot store stays as it was', async () => {
  // Stored while storage still works, so that there is a value to stay at when "15 min" fails.
  await press('radio', '5 min');
  sandbox.fail('secureStore.set', 'disk full');
  await press('radio', '15 min');
  expect(screen.getByRole('radio', { name: '5 min', checked: true })).toBeTruthy();

  await press('switch', 'App Lock');
  type('Enter PIN', '2580');
  type('Confirm PIN', '2580');
  await press('button', 'Save PIN');
  // Both fields keep their digits after the failure, so the user can try again without typing.
  expect(screen.getAllByDisplayValue('2580')).toHaveLength(2);
  expect(screen.getByText(/^This device can't store the PIN\./)).toBeTruthy();
  expect(isOn()).toBe(false);
});
