/*
 * Checks how support contacts are opened, by reading the links that the sandbox recorded and the
 * alerts that were raised. Failed openings are on record too, which is how the fallback from app
 * to browser can be seen.
 */
import { useToastStore } from '@/domain/notifications/toastStore';
import { dialogs } from '@/platform/dialogs';
import { sandbox } from '@/platform/sandbox';
import { callSupport, emailSupport, writeToSupport } from './contactSupport';

const alert = jest.spyOn(dialogs, 'alert').mockResolvedValue();
const opened = () =>
  sandbox.calls.filter(({ name }) => name === 'links.open').map(({ args }) => String(args[0]));

beforeEach(() => {
  sandbox.reset();
  alert.mockClear();
  useToastStore.setState({ queue: [] });
});

test('a chat says what it is about, and goes through the browser where the app is missing', async () => {
  // The 1 limits the failure to the first opening, so the app link fails and the web link after it
  // works.
  sandbox.fail('links.open', 'No such app', 1);
  await writeToSupport('919000000003', 'Technical support');
  // `others` would catch a third try; there must be none, and no alert either.
  const [app, web, ...others] = opened();
  expect(app).toMatch(/^whatsapp:\/\/send\?phone=919000000003&/);
  expect(decodeURIComponent(web!)).toMatch(
    /^https:.*919000000003\?text=Hi! I need help with Technical support — Hi! I need help with the TAVOLEX POS app\.$/,
  );
  expect([others.length, alert.mock.calls.length]).toEqual([0, 0]);
});

test.each([
  ['a call', () => callSupport('919000000001'), 'Phone calls are not supported on this device.'],
  ['a chat', () => writeToSupport('919000000001'), /^Could not open WhatsApp\./],
  ['an e-mail', emailSupport, 'No email app found on this device.'],
])('%s that the device can’t begin is told, and not as done', async (_what, contact, text) => {
  // Without a count each opening fails, so the chat's fallback fails as well and the user has to
  // be told.
  sandbox.fail('links.open', 'No such app');
  await contact();
  expect(alert).toHaveBeenCalledWith('Unable to open', expect.stringMatching(text), expect.anything());
  // An empty queue means that no toast reported success beside the alert.
  expect(useToastStore.getState().queue).toEqual([]);
});
