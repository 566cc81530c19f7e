import { create } from 'zustand';
import { forgetAfter } from '@/server/session/lifetimes';

/** How long typing pauses before the menu follows. */
const SETTLE_MS = 280;
const RECENT_COUNT = 4;

interface BillingSearch {
  /** As typed. */
  searchInput: string;
  /** What the menu is searched for. */
  debouncedSearch: string;
  /** The newest first. */
  recentSearches: string[];
  setSearchInput(text: string): void;
  clearSearch(): void;
  pushRecentSearch(text: string): void;
  removeRecentSearch(text: string): void;
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Joins the search field of the header with the menu below it. */
export const useBillingSearchStore = create<BillingSearch>()((set) => ({
  searchInput: '',
  debouncedSearch: '',
  recentSearches: [],

  setSearchInput(searchInput) {
    set({ searchInput });
    clearTimeout(timer);
    timer = setTimeout(() => set({ debouncedSearch: searchInput.trim() }), SETTLE_MS);
  },
  clearSearch() {
    clearTimeout(timer);
    set({ searchInput: '', debouncedSearch: '' });
  },
  pushRecentSearch(input) {
    const text = input.trim();
    if (text.length < 2) return;
    set(({ recentSearches }) => {
      const others = recentSearches.filter((recent) => recent.toLowerCase() !== text.toLowerCase());
      return { recentSearches: [text, ...others].slice(0, RECENT_COUNT) };
    });
  },
  removeRecentSearch: (text) =>
    set(({ recentSearches }) => ({ recentSearches: recentSearches.filter((recent) => recent !== text) })),
}));

forgetAfter('session', () => {
  useBillingSearchStore.getState().clearSearch();
  useBillingSearchStore.setState({ recentSearches: [] });
});
