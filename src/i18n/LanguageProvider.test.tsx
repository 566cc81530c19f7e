/*
 * Mounts the provider on the sandbox's storage and checks which language is shown after a start,
 * after a choice and when the store fails.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { LanguageProvider, STORAGE_KEYS, useTranslation } from './LanguageProvider';

/**
 * Each call mounts a new provider on the same storage, so a second call stands for a restart.
 * English comes first, until the stored choice has been read.
 */
async function startApp() {
  const { result } = renderHook(useTranslation, { wrapper: LanguageProvider });
  expect(result.current.language).toBe('en');
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  return result;
}

beforeEach(() => sandbox.reset());

test('the chosen language survives a restart', async () => {
  const firstStart = await startApp();
  expect(firstStart.current.t.cancel).toBe('Cancel');

  await act(() => firstStart.current.setLanguage('hi'));
  expect(firstStart.current.t.cancel).toBe('रद्द करें');

  // The store may be busy while the app starts.
  sandbox.fail('storage.getItem', 'busy', 1);
  // One failure is survived because the provider asks the store a second time.
  const secondStart = await startApp();
  expect(secondStart.current.language).toBe('hi');
});

test('a device store that fails leaves the screen as it was', async () => {
  await storage.setItem(STORAGE_KEYS.APP_LANGUAGE, 'hi');
  // Set without a count, so the second attempt fails too.
  sandbox.fail('storage.getItem', 'unreadable');
  sandbox.fail('storage.setItem', 'full');
  const result = await startApp();

  await act(() => result.current.setLanguage('hi'));
  expect(result.current.language).toBe('en');
});

// Only the exact codes count: 'HI' fails by its case alone.
test.each(['HI', 'hindi', ''])('an unknown stored language (%p) is English', async (stored) => {
  await storage.setItem(STORAGE_KEYS.APP_LANGUAGE, stored);
  const result = await startApp();
  expect(result.current.language).toBe('en');
});
