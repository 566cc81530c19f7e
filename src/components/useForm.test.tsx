/*
 * Drives `useForm` without any screen and checks `changed`, the part of a form that would be sent,
 * after typing, undoing and saving.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useForm } from './useForm';

const vendor = { name: 'Fresh Farms', city: 'Pune', isActive: true, tags: ['veg'] };

test('only what was changed is sent, also after somebody has changed his mind', () => {
  const { result } = renderHook(() => useForm(vendor));
  // Reads the newest result at each call; one kept from before an `act` would show old values.
  const field = () => result.current;
  act(() => {
    // Several changes before the next draw, as when a tap follows the keyboard's suggestion.
    field().field('city').onChangeText('Mumbai');
    field().toggle('isActive').onValueChange(false);
    field().choice('tags').onChange(['veg', 'dairy']);
  });
  expect(field().changed).toEqual({ city: 'Mumbai', isActive: false, tags: ['veg', 'dairy'] });
  act(() => {
    // A new array with the old content: tags are compared by content, so this undoes the change.
    field().choice('tags').onChange(['veg']);
    field().change({ isActive: true });
  });
  expect(field().changed).toEqual({ city: 'Mumbai' });
  expect(field().field('city').value).toBe('Mumbai');
});

test('after a save the form goes on from what the server has, with what was typed meanwhile', () => {
  const { result } = renderHook(() => useForm(vendor));
  act(() => result.current.change({ name: 'fresh farms ltd', city: 'Mumbai' }));
  // Taken before the next change, as a running save would: this `restart` compares with the form
  // as it was sent. The name is unchanged since then and gives way to the server's spelling, while
  // the later city stays.
  const { restart } = result.current;
  act(() => result.current.change({ city: 'Mumbai 400001' }));
  act(() => restart({ ...vendor, name: 'Fresh Farms Ltd', city: 'Mumbai', tags: [] }));
  expect(result.current.form).toEqual({
    ...vendor,
    name: 'Fresh Farms Ltd',
    city: 'Mumbai 400001',
    tags: [],
  });
  expect(result.current.changed).toEqual({ city: 'Mumbai 400001' });
});

test('what a form only assumed is saved once it is typed, and stays out of every other save', () => {
  const { result } = renderHook(() => useForm({ ...vendor, days: '30' }, ['days']));
  act(() => result.current.change({ city: 'Mumbai' }));
  expect(result.current.changed).toEqual({ city: 'Mumbai' });
  // Ends at the assumed value, yet is sent, because the record itself has no `days`.
  for (const days of ['3', '30']) act(() => result.current.change({ days }));
  expect(result.current.changed).toEqual({ city: 'Mumbai', days: '30' });
  act(() => result.current.restart(result.current.form));
  expect(result.current.changed).toEqual({});
});
