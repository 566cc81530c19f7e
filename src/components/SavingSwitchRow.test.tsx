/*
 * Tests how a row of switches behaves between a tap and the server's answer, and after a refusal
 * or a lost reply. `books` plays the server's data: the list query reads it directly, while each
 * PUT goes through `apiClient` to a fake transport and waits in `writes` until the test answers
 * it. So a test taps, lets things settle, answers by index in the order of sending, and compares
 * the switches shown. The query client is shared by the tests and emptied before each one.
 */
import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { LanguageProvider } from '@/i18n';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWaitingChanges } from '@/server/cache/waitingChanges';
import { apiClient } from '@/server/http/client';
import { listPendingMutations, removeMutation } from '@/server/offline/mutationStore';
import { defineWrites } from '@/server/offline/writeKinds';
import { AuthSessionManager } from '@/server/session/AuthSessionManager';
import { MINUTE, storeSession, tokenFor } from '@/testing/launchApp';
import { type Reply, transportTo } from '@/testing/transport';
import { SavingSwitchRow } from './SavingSwitchRow';

defineWrites({ route: 'PUT /cooks/:id', shownIn: ['cooks'] });

/** The server's data. Each of `writes` answers one request that waits for it. */
let books: Record<string, boolean>;
/**
 * Called without an argument it accepts the change, a reply with a `status` refuses it, and 'lost'
 * gives no answer from the server.
 */
let writes: ((reply?: Reply | 'lost') => void)[];

const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});

apiClient.defaults.adapter = transportTo(({ path, method, body }) => {
  // Requests other than PUT get an empty reply at once, so they never shift the indexes in
  // `writes`.
  if (method !== 'PUT') return {};
  return new Promise((resolve) => {
    writes.push((reply = {}) => {
      // Only an accepted change reaches `books`. The id is the third piece of the path:
      // '/cooks/Asha' splits into '', 'cooks' and 'Asha'.
      if (reply !== 'lost' && !reply.status)
        Object.assign(books, { [path.split('/')[2]!]: (body as Cook).isOn });
      resolve(reply);
    });
  });
});

interface Cook {
  _id: string;
  isOn: boolean;
}

function Cooks({ isKept = true }: { isKept?: boolean }) {
  const { data = [] } = useQuery({
    queryKey: ['cooks'],
    // Reads `books` when the fetch begins, so a refresh started before a write is answered brings
    // the old values. The rows keep the order of the keys: Asha, then Ravi.
    queryFn: async () => Object.entries(books).map(([_id, isOn]): Cook => ({ _id, isOn })),
    staleTime: Number.POSITIVE_INFINITY,
  });
  return data.map(({ _id, isOn }) => (
    <SavingSwitchRow
      key={_id}
      label={_id}
      value={isOn}
      save={(value) => apiClient.put(`/cooks/${_id}`, { isOn: value }, { __skipOfflineQueue: !isKept })}
      title="Crew"
      failed="Could not save."
    />
  ));
}

beforeAll(async () => {
  attachQueryClient(client);
  const user = { _id: 'u1', restaurant_id: 'r1' };
  storeSession({ accessToken: tokenFor(15 * MINUTE), refreshToken: 'r1', generation: 1, user });
  showWaitingChanges();
  AuthSessionManager.markConsumersBound();
  await AuthSessionManager.hydrate();
});

afterAll(() => AuthSessionManager.stopWatchdog());

/**
 * Waits in real time, inside `act`, so that promises and the renders they cause are done before
 * the next check.
 */
const settle = () => act(async () => new Promise((resolve) => setTimeout(resolve, 20)));
const shown = () => screen.getAllByRole('switch').map((row) => row.props.accessibilityState.checked);
const tap = (name: string) => fireEvent.press(screen.getByRole('switch', { name }));

async function open(isKept?: boolean) {
  render(
    <QueryClientProvider client={client}>
      <LanguageProvider>
        <Cooks isKept={isKept} />
      </LanguageProvider>
    </QueryClientProvider>,
  );
  await settle();
}

/** After a change the list is loaded again; by now that has happened. */
const later = () => act(async () => new Promise((resolve) => setTimeout(resolve, 400)));

// Clearing the client makes the next `open` load the list from the new `books` instead of showing
// the last test's rows.
beforeEach(() => {
  books = { Asha: false, Ravi: true };
  writes = [];
  client.clear();
});

test('it shows at once what was tapped, and takes back only what the server refuses', async () => {
  await open();
  tap('Asha');
  tap('Asha');
  tap('Ravi');
  await settle();
  // Three taps, two requests: the second tap on Asha falls while her first change is still being
  // saved, so it neither sends nor flips the switch back.
  expect([shown(), writes.length]).toEqual([[true, false], 2]);
  // This refresh began before the server had either change.
  act(() => void client.refetchQueries({ queryKey: ['cooks'] }));
  writes[0]!({ status: 403, body: { message: 'Only the owner can do that' } });
  writes[1]!();
  await settle();
  // Asha returns to false because of the 403. Ravi keeps the new false, although the refresh had
  // read true for him.
  expect(shown()).toEqual([false, false]);
  expect(sandbox.calls.filter(({ name }) => name === 'dialogs.alert')).toHaveLength(1);
});

test('what waits for the network stays as it was set', async () => {
  await open();
  tap('Asha');
  await settle();
  writes[0]!('lost');
  await settle();
  expect(shown()).toEqual([true, true]);
  // The network is back, but the change hasn't been sent yet.
  void client.refetchQueries({ queryKey: ['cooks'] });
  await settle();
  expect(shown()).toEqual([true, true]);
  // With the waiting change removed nothing holds the switch at true any more, and `books` still
  // has false for Asha, as the lost request never stored anything.
  for (const { id } of await listPendingMutations()) await act(() => removeMutation(id));
  await later();
  expect(shown()).toEqual([false, true]);
});

test('after a lost reply it shows what the server has', async () => {
  await open(false);
  tap('Asha');
  await settle();
  // The server has saved the change and just the reply goes missing. With `isKept` false the
  // request skips the offline queue, so the true at the end comes from loading the list again.
  books.Asha = true;
  writes[0]!('lost');
  await later();
  expect(shown()).toEqual([true, true]);
});
