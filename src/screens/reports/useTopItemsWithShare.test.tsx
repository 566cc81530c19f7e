import { act, renderHook } from '@testing-library/react-native';
import { LanguageProvider } from '@/i18n';
import { useTopItemsWithShare } from './useTopItemsWithShare';

test.each([
  [1000, [60, 20]],
  // The revenue after a discount is less than the dishes' prices.
  [260, [75, 25]],
])('of a revenue of %d the dishes have %j percent', async (revenue, shares) => {
  const sold = { name: 'Kebab', nameHi: '', quantity: 2 };
  const items = [
    { ...sold, revenue: 600, rank: 1 },
    { ...sold, revenue: 200, rank: 2 },
  ];
  const { result } = renderHook(() => useTopItemsWithShare(items, revenue), { wrapper: LanguageProvider });
  // Lets the language provider read its stored language.
  await act(async () => undefined);
  expect(result.current.map(({ sharePct }) => sharePct)).toEqual(shares);
});
