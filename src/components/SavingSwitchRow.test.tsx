import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { LanguageProvider } from '@/i18n';
import { events } from '@/platform/events';
import { sandbox } from '@/platform/sandbox';
import { attachQueryClient } from '@/server/cache/queryClientSingleton';
import { showWhileSaving } from '@/server/cache/showWhileSaving';
import { OfflineQueuedError } from '@/server/http/errors';
import { OFFLINE_MUTATION_QUEUE_CHANGED } from '@/server/offline/mutationStore';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { SavingSwitchRow } from './SavingSwitchRow';

interface Member {
  _id: string;
  isActive: boolean;
}

/** What the server has, and what becomes of the writes on their way to it. */
let books: Record<string, boolean>;
let writes: ((error?: Error) => void)[];

const client = new QueryClient({
  defaultOptions: { queries: { gcTime: Number.POSITIVE_INFINITY, retry: false } },
});
attachQueryClient(client);

const save = (id: string, isActive: boolean) =>
  showWhileSaving(
    ['crew'],
    (crew: Member[]) => crew.map((member) => (member._id === id ? { ...member, isActive } : member)),
    () =>
      new Promise<void>((resolve, reject) => {
        writes.push((error) => {
          if (error) return reject(error);
          books[id] = isActive;
          return resolve();
        });
      }),
  );

function Crew() {
  const { data = [] } = useQuery({
    queryKey: ['crew'],
    queryFn: async () => Object.entries(books).map(([_id, isActive]) => ({ _id, isActive })),
    staleTime: Number.POSITIVE_INFINITY,
  });
  return data.map(({ _id, isActive }) => (
    <SavingSwitchRow
      key={_id}
      label={_id}
      value={isActive}
      save={(value) => save(_id, value)}
      title="Crew"
      failed="Could not save."
    />
  ));
}

const settle = () => act(async () => new Promise((resolve) => setTimeout(resolve, 20)));
const shown = () => screen.getAllByRole('switch').map((row) => row.props.accessibilityState.checked);
const tap = (name: string) => fireEvent.press(screen.getByRole('switch', { name }));

beforeEach(async () => {
  books = { Asha: false, Ravi: true };
  writes = [];
  sandbox.reset();
  client.clear();
  render(
    <QueryClientProvider client={client}>
      <LanguageProvider>
        <Crew />
      </LanguageProvider>
    </QueryClientProvider>,
  );
  await settle();
});

test('it shows at once what was tapped, and takes back only what the server refuses', async () => {
  tap('Asha');
  tap('Asha');
  tap('Ravi');
  await settle();
  expect([shown(), writes.length]).toEqual([[true, false], 2]);
  // A list that was read before the server had either.
  act(() => void client.refetchQueries({ queryKey: ['crew'] }));
  writes[0]!(new Error('Only the owner can do that'));
  writes[1]!();
  await settle();
  expect(shown()).toEqual([false, false]);
  expect(sandbox.calls.filter(({ name }) => name === 'dialogs.alert')).toHaveLength(1);
});

test('what waits for the network stays as it was set', async () => {
  setCachedUserJson(JSON.stringify({ _id: 'u1', restaurant_id: 'r1' }));
  tap('Asha');
  await settle();
  writes[0]!(new OfflineQueuedError({ url: '/crew/Asha' } as never));
  await settle();
  expect(shown()).toEqual([true, true]);
  // The line is back, and the change has not gone yet.
  void client.refetchQueries({ queryKey: ['crew'] });
  await settle();
  expect(shown()).toEqual([true, true]);
  events.emit(OFFLINE_MUTATION_QUEUE_CHANGED);
  await settle();
  void client.refetchQueries({ queryKey: ['crew'] });
  await settle();
  expect(shown()).toEqual([false, true]);
});

test('after a lost reply it shows what the server has', async () => {
  tap('Asha');
  await settle();
  books.Asha = true;
  writes[0]!(Object.assign(new Error('Network Error'), { code: 'ERR_NETWORK' }));
  await settle();
  expect(shown()).toEqual([true, true]);
});
