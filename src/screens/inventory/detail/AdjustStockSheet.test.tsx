/*
 * Checks that a typed amount keeps its meaning when the ingredient's unit changes while the sheet
 * is open.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { readMaterial } from '@/domain/inventory/readMaterial';
import { renderInApp } from '@/testing/renderInApp';
import { AdjustStockSheet } from './AdjustStockSheet';

test('five kilograms stay five kilograms, though a colleague turns to grams meanwhile', async () => {
  const sheetFor = (unit: string, currentStock: number) => (
    <AdjustStockSheet
      open
      onClosed={() => undefined}
      onClose={() => undefined}
      initialType="add"
      material={readMaterial({ _id: 'paneer', name: 'Paneer', unit, currentStock })}
    />
  );
  const { rerender } = await renderInApp(sheetFor('kg', 4));
  fireEvent.changeText(screen.getByLabelText('Quantity (kg)'), '5');
  screen.getByText('New total: 4 kg + 5 kg = 9 kg');
  // The typed text is still "5" and the entry unit still kg, so the quantity becomes 5 × 1000 =
  // 5000 in the new base unit.
  rerender(sheetFor('grams', 4000));
  screen.getByText('New total: 4000 grams + 5000 grams = 9000 grams');
});
