/*
 * Checks how far TransactionHistoryList reads on for the totals of today. It has to ask for
 * another page while today may continue there, and stop once an older movement has arrived.
 */
import { screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { readMovement } from '@/domain/inventory/readMovement';
import { renderInApp } from '@/testing/renderInApp';
import { TransactionHistoryList } from './TransactionHistoryList';

const HOUR_MS = 3_600_000;

beforeEach(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

test("the totals of today wait for all of today's movements, and for no older ones", async () => {
  const sold = Array.from({ length: 100 }, (_, place) =>
    readMovement({ _id: `sale ${place}`, type: 'DEDUCTION', quantity: 1, createdAt: new Date() }),
  );
  // 30 hours back falls before today at whatever hour the test runs; a few hours back would not.
  const older = readMovement({ _id: 'old', quantity: 5, createdAt: new Date(Date.now() - 30 * HOUR_MS) });
  const fetchNextPage = jest.fn(async () => ({}));
  const listOf = (data: typeof sold) => (
    <TransactionHistoryList
      readsToday
      contentKey="butter"
      head={<Text>Butter</Text>}
      load={{ data, isError: false, refetch: async () => ({}), hasNextPage: true, fetchNextPage }}
    />
  );
  const { rerender } = await renderInApp(listOf(sold));
  expect(fetchNextPage).toHaveBeenCalledTimes(1);
  screen.getByText('↓ 100+');
  rerender(listOf([...sold, older]));
  // Still one call, although hasNextPage is true: the older movement proves that today is
  // complete, so the total loses its plus sign too.
  expect(fetchNextPage).toHaveBeenCalledTimes(1);
  screen.getByText('↓ 100');
});
