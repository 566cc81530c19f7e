import { badgeFromString, clampBadge } from './badges';
import { focusedMainTabName } from './focusedMainTab';

test.each([
  [0, null],
  [-3, null],
  [undefined, null],
  [Number.NaN, null],
  [0.5, '0'],
  [3.7, '3'],
  [99, '99'],
  [150, '99+'],
])('a count of %p gives the badge %p', (count, badge) => {
  expect(clampBadge(count)).toBe(badge);
});

test.each([
  ['', null],
  ['0', null],
  ['7', '7'],
  ['150', '99+'],
  ['99+', '99+'],
])('a badge given as %p shows %p', (text, badge) => {
  expect(badgeFromString(text)).toBe(badge);
});

test('the focused tab is read from the tabs or from the stack above them', () => {
  const tabs = { index: 1, routes: [{ name: 'Billing' }, { name: 'Orders' }] };
  expect(focusedMainTabName(tabs)).toBe('Orders');
  expect(focusedMainTabName({ index: 0, routes: [{ name: 'Main', state: tabs }] })).toBe('Orders');
  const unreadable = [undefined, 'x', {}, { routes: [] }, { index: 0, routes: [{ name: 'Profile' }] }];
  expect(new Set(unreadable.map(focusedMainTabName))).toEqual(new Set(['Billing']));
});
