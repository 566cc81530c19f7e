/*
 * Renders the whole diagnostics screen over a sandboxed platform and a mocked HTTP client, then
 * compares its badges with the text report it copies. The report is read back from the sandbox's
 * record of clipboard calls, so a test has to press the copy button before it can look at the
 * text. Sandbox, stores and HTTP spies are shared by the tests, and the hook before each test
 * brings them back to a healthy start.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { sendDeviceHeartbeat } from '@/domain/devices/heartbeat';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { apiClient } from '@/server/http';
import { renderInApp } from '@/testing/renderInApp';
import { KotPrinterDiagnosticsScreen } from './KotPrinterDiagnosticsScreen';

const kitchenPrinter = { id: 'kitchen', name: 'Kitchen', address: '192.168.1.50:9100' };
const setPush = (registrationStatus: string) =>
  storage.setItem('tavolex:fcm-diagnostics', JSON.stringify({ registrationStatus }));

const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

/**
 * Earlier copies stay on record within a test, so the last call is taken. With no call at all the
 * result is the text "undefined", not an error.
 */
async function report(): Promise<string> {
  await press('Copy diagnostics');
  return String(sandbox.calls.filter(({ name }) => name === 'clipboard.setText').at(-1)?.args[0]);
}

beforeEach(async () => {
  sandbox.reset();
  // `true` replaces the whole state instead of merging, so a setting switched off by one case
  // can't reach the next.
  usePosSettingsStore.setState(usePosSettingsStore.getInitialState(), true);
  usePrinterPrefsStore.setState({ kitchenPrinter });
  await setPush('success');
  jest.spyOn(apiClient, 'post').mockResolvedValue({ data: {} });
  jest.spyOn(apiClient, 'get').mockResolvedValue({ data: { data: [] } });
});
afterEach(() => jest.restoreAllMocks());

test.each([
  [
    'the printer is off',
    () => sandbox.fail('printer.connect', 'Off'),
    'DISCONNECTED',
    'Kitchen printer: DISCONNECTED',
  ],
  [
    'printing is switched off',
    () => usePosSettingsStore.getState().setKotEnabled(false),
    'OFF',
    'KOT enabled: NO',
  ],
  ['no push messages come', () => setPush('blocked'), 'NOT REGISTERED', 'FCM registered: NO'],
  [
    'there is no network',
    () => sandbox.set('network.state', { isConnected: false }),
    'OFFLINE',
    'Internet: OFFLINE',
  ],
])('when %s, screen and report say so', async (_, breakIt, badge, line) => {
  // The healthy round comes first. Without it, a badge or line that is there all the time would
  // pass the second half too.
  const view = await renderInApp(<KotPrinterDiagnosticsScreen />);
  expect(screen.queryByText(badge)).toBeNull();
  expect(await report()).not.toContain(line);
  // The second render has to be a new mount, because values such as the push registration are read
  // when the screen mounts.
  view.unmount();

  await breakIt();
  await renderInApp(<KotPrinterDiagnosticsScreen />);
  expect(screen.getAllByText(badge).length).toBeGreaterThan(0);
  // Split into lines, so that the whole line has to match and not just a part of a longer one.
  expect((await report()).split('\n')).toContain(line);
});

test('what the server doesn’t tell is no good news', async () => {
  jest.spyOn(apiClient, 'get').mockRejectedValue(new Error('500'));
  await renderInApp(<KotPrinterDiagnosticsScreen />);
  expect(screen.queryByText(/No stuck jobs/)).toBeNull();
  expect(await report()).toContain('Pending: —');
  // 125 seconds are 2 × 60 + 5, hence the "2 min 5 sec" expected on the screen and in the report.
  const job = { id: 'j', tableName: 'T4', orderNumber: '1043', waitingSeconds: 125, status: 'pending' };
  jest.spyOn(apiClient, 'get').mockResolvedValue({ data: { data: [job] } });
  await press('Retry');
  expect(screen.getByText('Waiting 2 min 5 sec · PENDING')).toBeTruthy();
  expect(await report()).toContain('  · T4 #1043 — waiting 2 min 5 sec (PENDING)');
});

test('"Refresh status" asks the kitchen’s printer and sends a beat', async () => {
  await renderInApp(<KotPrinterDiagnosticsScreen />);
  await sendDeviceHeartbeat();
  sandbox.fail('printer.connect', 'Off');
  await press('Refresh status');
  expect(screen.getByText('DISCONNECTED')).toBeTruthy();
  // A beat was already sent before the press, so the last call must be the newer one, with its own
  // reason and the printer's new state.
  expect(jest.mocked(apiClient.post).mock.lastCall?.[1]).toMatchObject({
    reason: 'diagnostics_refresh',
    printerConnected: false,
  });
});
