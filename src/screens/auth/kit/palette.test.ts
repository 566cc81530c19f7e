/*
 * Checks that a text's script decides between a font family and a plain weight.
 */
import { faceFor } from './palette';

test('Hindi titles are as bold as English ones: the sign-in’s own faces have no letters for them', () => {
  expect(faceFor('Privacy policy', 'bold')).toEqual({ fontFamily: 'PlusJakartaSans_700Bold' });
  expect(faceFor('गोपनीयता नीति', 'bold')).toEqual({ fontWeight: '700' });
});
