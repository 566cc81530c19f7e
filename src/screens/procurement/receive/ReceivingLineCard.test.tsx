/*
 * Renders one card in stock mode under a mocked onChange to check when its price field is offered:
 * it is there while the known price reads as nothing or zero, and gone once the known line has a
 * price.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import type { ReceivingLine } from '@/domain/procurement/arrivingGoods';
import { renderInApp } from '@/testing/renderInApp';
import { ReceivingLineCard } from './ReceivingLineCard';

test('goods that were never bought can get their price without a bill', async () => {
  const line: ReceivingLine = {
    ...{
      ingredientId: 'saffron',
      name: 'Saffron',
      unit: 'grams',
      ordered: 4,
      receivedSoFar: 0,
      remaining: 4,
    },
    ...{ receivedQty: '4', price: '', gstPct: '5' },
  };
  const onChange = jest.fn();
  const card = (price: string) => (
    <ReceivingLineCard
      {...{
        known: { ...line, price },
        typed: undefined,
        index: 0,
        mode: 'stock',
        lineTotal: 0,
        isFixed: false,
      }}
      onChange={onChange}
    />
  );
  // The mock only records the typed 300 and feeds nothing back, so the known price stays as it was
  // until the rerender below.
  const { rerender } = await renderInApp(card(''));
  fireEvent.changeText(screen.getByLabelText('Price/unit'), '300');
  expect(onChange).toHaveBeenCalledWith('saffron', { price: '300' });
  // 280 reads as an amount above zero, and stock mode asks for no price that is already known, so
  // the field must go.
  rerender(card('280'));
  expect(screen.queryByLabelText('Price/unit')).toBeNull();
});
