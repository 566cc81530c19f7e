/*
 * Checks which screens and links the button of an announcement can open, and what it ignores.
 * Navigation is replaced by a spy and opened links are read from the sandbox's calls, so both are
 * emptied before each test.
 */
import { sandbox } from '@/platform/sandbox';
import * as navigation from '@/screens/navigationRef';
import { handleAnnouncementCta } from './announcementCta';

const navigate = jest.spyOn(navigation, 'navigateIfReady').mockReturnValue(true);

beforeEach(() => {
  sandbox.reset();
  navigate.mockClear();
});

// The type is matched in any case and the value is trimmed. "Main" is a screen and not a tab,
// hence no second argument.
test.each<[value: string, opened: unknown[]]>([
  ['Messages', ['Main', { screen: 'Orders' }]],
  ['Reports', ['Main', { screen: 'Reports' }]],
  [' printer ', ['BillingPrintingSettings']],
  ['terms', ['TermsOfService']],
  ['Main', ['Main']],
])('the button of an announcement opens the screen "%s"', (value, opened) => {
  handleAnnouncementCta('Screen', value);
  expect(navigate.mock.calls).toEqual([opened]);
});

test.each([
  ['url', 'https://tavolex.example/new', 'https://tavolex.example/new'],
  ['whatsapp', '+91 90000 00001', 'https://wa.me/919000000001'],
  ['whatsapp', 'https://wa.me/1', 'https://wa.me/1'],
])('a %s opens %s', (type, value, url) => {
  handleAnnouncementCta(type, value);
  expect(sandbox.calls).toEqual([{ name: 'links.open', args: [url] }]);
});

// "constructor" is inherited by plain objects, so a lookup without `Object.hasOwn` would find it.
// "messages" fails because names, unlike types, are case-sensitive.
test.each([
  ['screen', 'DeleteAccount'],
  ['screen', 'constructor'],
  ['screen', 'messages'],
  ['url', ' '],
  ['dismiss', 'https://tavolex.example'],
  [undefined, 'Orders'],
])('%s with "%s" does nothing', (type, value) => {
  handleAnnouncementCta(type, value);
  expect(navigate).not.toHaveBeenCalled();
  expect(sandbox.calls).toEqual([]);
});
