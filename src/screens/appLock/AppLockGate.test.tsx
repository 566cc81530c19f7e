/*
 * Exercises the lock screen through its visible keys and texts, against the real lock store and a
 * sandbox that records haptics and biometric prompts. Each test starts with the PIN 2580 stored
 * and the lock enabled; `hydrate` then locks the app, before or after the first render as the test
 * needs.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ModalLayer } from '@/components/ModalLayer';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { sandbox } from '@/platform/sandbox';
import { renderInApp } from '@/testing/renderInApp';
import { AppLockGate } from './AppLockGate';

const lock = () => useAppLockStore.getState();
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));
/**
 * Each press is awaited by itself, so that the check started by the fourth digit can finish before
 * the next step.
 */
const enter = async (pin: string) => {
  for (const digit of pin) await press(`Digit ${digit}`);
};
/**
 * Holds only the results of PIN checks. The feedback for single digits doesn't appear here.
 */
const haptics = () =>
  sandbox.calls.filter(({ name }) => name === 'haptics.notify').map(({ args }) => args[0]);
const prompts = () => sandbox.calls.filter(({ name }) => name === 'biometrics.prompt').length;
const isLocked = () => screen.queryByText('Tavolex is locked') !== null;

// The PIN is set after both resets, which would otherwise undo it.
beforeEach(async () => {
  jest.useFakeTimers();
  sandbox.reset();
  useAppLockStore.setState(useAppLockStore.getInitialState(), true);
  await lock().setPin('2580');
  await lock().setEnabled(true);
});
afterEach(() => jest.useRealTimers());

test('a wrong PIN is cleared after half a second; delete and a fifth digit do what they should', async () => {
  await lock().hydrate();
  await renderInApp(<AppLockGate />);
  expect(screen.getByText('Enter your PIN to continue')).toBeTruthy();

  // The fourth digit completes 2581, which is wrong, and the fifth is ignored because four are
  // already there. Delete therefore leaves three, and the pending timer still clears those after
  // 500 ms.
  await enter('25811');
  expect(haptics()).toEqual(['error']);
  await press('Delete');
  expect(screen.getByLabelText('3 of 4 digits entered')).toBeTruthy();
  act(() => jest.advanceTimersByTime(500));
  expect(screen.getByLabelText('0 of 4 digits entered')).toBeTruthy();

  await enter('2580');
  expect(haptics()).toEqual(['error', 'success']);
  expect(isLocked()).toBe(false);
});

test('biometrics are asked for once by themselves at each lock, then by their key', async () => {
  sandbox.set('biometrics.hasHardware', true);
  sandbox.set('biometrics.isEnrolled', true);
  sandbox.set('biometrics.kinds', ['face']);
  sandbox.set('biometrics.prompt', false);
  await lock().hydrate();
  await renderInApp(<AppLockGate />);
  expect(screen.getByText('Use Face Unlock or enter your PIN')).toBeTruthy();
  expect(prompts()).toBe(1);
  // A refresh of the capability must not prompt again: the lock screen remembers that it has
  // asked.
  await act(() => lock().refreshCapability());
  expect(prompts()).toBe(1);

  sandbox.set('biometrics.prompt', true);
  await press('Unlock with Face Unlock');
  expect(isLocked()).toBe(false);

  // Three prompts in all: one by itself, one by the key, and one by itself at the new lock,
  // because unlocking unmounted the lock screen and its memory of having asked.
  sandbox.set('biometrics.prompt', false);
  await act(async () => useAppLockStore.setState({ locked: true }));
  expect(prompts()).toBe(3);
  expect(isLocked()).toBe(true);
});

test('a window that was open stays as it is, one that opens over the lock waits', async () => {
  // The key keeps the first layer mounted when a second joins it, so "Before" remains the same
  // open window.
  const layer = (text: string) => (
    <ModalLayer key={text} onRequestClose={() => {}}>
      <Text>{text}</Text>
    </ModalLayer>
  );
  await renderInApp(layer('Before'));
  await act(() => lock().hydrate());
  screen.rerender([layer('Before'), layer('During')] as never);
  expect(screen.getByText('Before')).toBeTruthy();
  expect(screen.queryByText('During')).toBeNull();
  act(() => lock().unlock());
  expect(screen.getByText('During')).toBeTruthy();
});
