import { act, fireEvent, screen } from '@testing-library/react-native';
import { usePrinterOnboardingStore as onboarding } from '@/domain/printers/printerOnboardingStore';
import { usePrinterPrefsStore as printers } from '@/domain/printers/printerPrefsStore';
import { sandbox } from '@/platform/sandbox';
import { useKitchenTab } from '@/screens/kitchen/kitchenTab';
import { navigateIfReady } from '@/screens/navigationRef';
import { useAuthStore } from '@/server/session/authStore';
import { renderInApp } from '@/testing/renderInApp';
import { PrinterOnboardingHost } from './PrinterOnboardingHost';

jest.mock('@/screens/navigationRef', () => ({ navigateIfReady: jest.fn() }));

const isShown = () => screen.queryByText('Connect your printer') !== null;
const outcome = () => [onboarding.getState().completed, onboarding.getState().skipped];
const wait = (delayMs: number) => act(() => jest.advanceTimersByTimeAsync(delayMs));

beforeEach(() => {
  jest.useFakeTimers();
  sandbox.reset();
  onboarding.setState({ completed: false, skipped: false });
  printers.setState({ billingPrinter: null });
});
afterAll(() => jest.useRealTimers());

test('a device without a printer is invited once', async () => {
  await renderInApp(<PrinterOnboardingHost />);
  expect(isShown()).toBe(false);
  await wait(1_000);
  expect(isShown()).toBe(true);
  fireEvent.press(screen.getByText('Skip for now'));
  await wait(1_000);
  expect([isShown(), outcome()]).toEqual([false, [true, true]]);
});

test('setting up leads to the printer settings and asks for the permission there', async () => {
  sandbox.set('permissions.BLUETOOTH_SCAN', 'denied');
  await renderInApp(<PrinterOnboardingHost />);
  await wait(1_000);
  fireEvent.press(screen.getByText('Set up printer'));
  await wait(1_000);
  expect([isShown(), outcome()]).toEqual([false, [true, false]]);
  expect(navigateIfReady).toHaveBeenCalledWith('BillingPrintingSettings');
  expect(sandbox.calls.map(({ name }) => name)).toContain('permissions.request');
});

test('a cook has the printer on a tab of his own', async () => {
  useAuthStore.setState({ user: { role: 'crew', staffRole: 'COOK' } });
  await renderInApp(<PrinterOnboardingHost />);
  await wait(1_000);
  fireEvent.press(screen.getByText('Set up printer'));
  expect(useKitchenTab.getState().tab).toBe('printer');
  useAuthStore.setState({ user: null });
});

test('whoever has a printer, or can’t have one, is left alone', async () => {
  const { unmount } = await renderInApp(<PrinterOnboardingHost />);
  await act(async () => printers.getState().setBillingPrinter({ id: 'p', address: 'p', name: 'P' }));
  await wait(1_000);
  expect([isShown(), outcome()]).toEqual([false, [true, false]]);
  unmount();

  onboarding.setState({ completed: false });
  printers.setState({ billingPrinter: null });
  sandbox.set('printer.missing', ['printBill']);
  await renderInApp(<PrinterOnboardingHost />);
  await wait(1_000);
  expect([isShown(), outcome()]).toEqual([false, [true, true]]);
});
