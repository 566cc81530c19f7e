/*
 * Checks which failed readings pass for a missing text: an error that names CursorWindow gives
 * null, since asking again wouldn't help, while another error reaches the caller, who can retry.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { storage } from './storage.android';

jest.mock('@react-native-async-storage/async-storage', () => ({ getItem: jest.fn() }));

test('a text that is too long to be read counts as none; a busy device is asked again', async () => {
  const read = jest.mocked(AsyncStorage.getItem);
  read.mockRejectedValueOnce(new Error('Row too big to fit into CursorWindow requiredPos=0, totalRows=1'));
  expect(await storage.getItem('cart')).toBeNull();
  read.mockRejectedValueOnce(new Error('database is locked'));
  await expect(storage.getItem('cart')).rejects.toThrow('locked');
});
