import { screen } from '@testing-library/react-native';
import { renderInApp } from '@/testing/renderInApp';
import { OnlineOrderCard } from './OnlineOrderCard';

test('an order that comes without its lines closes no screen', async () => {
  const order = { _id: 'a'.repeat(24), customerName: 'Ravi', items: null as never };
  await renderInApp(<OnlineOrderCard order={order} onOpen={jest.fn()} selected={false} />);
  expect(screen.getByText('Ravi')).toBeTruthy();
});
