import { useBillingSearchStore } from './billingSearchStore';

const search = () => useBillingSearchStore.getState();

test('the menu follows when typing pauses, and at once when the field is cleared', () => {
  jest.useFakeTimers();
  const seen: string[] = [];
  useBillingSearchStore.subscribe(({ debouncedSearch }) => {
    if (seen.at(-1) !== debouncedSearch) seen.push(debouncedSearch);
  });
  for (const text of ['d', 'da', 'dal ']) {
    search().setSearchInput(text);
    jest.advanceTimersByTime(100);
  }
  jest.advanceTimersByTime(280);
  expect(seen).toEqual(['', 'dal']);

  search().setSearchInput('dal t');
  search().clearSearch();
  jest.advanceTimersByTime(1000);
  expect(search()).toMatchObject({ searchInput: '', debouncedSearch: '' });
  jest.useRealTimers();
});

test('the last four searches are kept, each once', () => {
  for (const text of ['x', ' ', 'dal', 'Paneer', 'paneer tikka', 'PANEER']) search().pushRecentSearch(text);
  expect(search().recentSearches).toEqual(['PANEER', 'paneer tikka', 'dal']);
  for (const text of ['naan', 'roti']) search().pushRecentSearch(text);
  search().removeRecentSearch('naan');
  expect(search().recentSearches).toEqual(['roti', 'PANEER', 'paneer tikka']);
});
