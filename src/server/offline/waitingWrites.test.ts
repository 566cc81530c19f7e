/*
 * The tests' subject is the hook that lists new records still waiting on the device: writes go
 * into the real queue store, and removing them stands for the server having taken them.
 */
import { act, renderHook } from '@testing-library/react-native';
import { sandbox } from '@/platform/sandbox';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { enqueueMutation, listPendingMutations, removeMutation } from './mutationStore';
import { useWaitingNew } from './waitingWrites';

test('what was added without network is shown until the server has it', async () => {
  jest.useFakeTimers();
  sandbox.reset();
  setCachedUserJson(JSON.stringify({ _id: 'u1', restaurant_id: 'r1' }));
  for (const name of ['Asha', 'Ravi', 'Uma']) {
    // The body goes in as JSON text, so the names can only come back once the hook's read has
    // parsed it.
    await enqueueMutation({ url: '/vendors', method: 'post', data: JSON.stringify({ name }) });
  }
  // This one has to stay out of the list: "/vendors" matches only the start of "/vendors/7", and
  // the hook wants the match to equal the whole address.
  await enqueueMutation({ url: '/vendors/7', method: 'post', data: {} });
  const { result } = renderHook(() => useWaitingNew('/vendors'));
  await act(() => jest.advanceTimersByTimeAsync(1_000));
  expect(result.current.map(({ name }) => name)).toEqual(['Asha', 'Ravi', 'Uma']);

  // The ids are read once, before the first removal, so shrinking the queue doesn't disturb the
  // loop.
  for (const { id } of await listPendingMutations()) {
    await act(async () => {
      await removeMutation(id);
      await jest.advanceTimersByTimeAsync(100);
    });
  }
  expect(result.current).toEqual([]);
});
