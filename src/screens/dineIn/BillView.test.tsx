/*
 * Checks that the phone field for the receipt stays on screen while a number with a country code
 * is typed. A small Bill component connects BillView to the real table store, so typed text runs
 * through useGuest into the store and back into the view.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { normalizeTableOrderRow, useDineInStore } from '@/domain/tables/dineIn/dineInStore';
import { renderInApp } from '@/testing/renderInApp';
import { BillView } from './BillView';
import { useGuest } from './sheetState';

const TABLE = 'a'.repeat(24);
const dosa = { menuItem: { _id: 'd1', name: 'Dosa' }, quantity: 1, price: 100, notes: '' };
/**
 * Stands in for run, too, so no collection would start even if the button were pressed.
 */
const none = jest.fn();

beforeAll(() => void jest.useFakeTimers());

function Bill() {
  const row = useDineInStore(({ tableOrders }) => normalizeTableOrderRow(tableOrders[TABLE]));
  const { guest, typed, type } = useGuest(TABLE, row);
  const order = {
    tableId: TABLE,
    tableName: 'T1',
    row,
    guest,
    typed,
    onType: type,
    isBusy: false,
    head: null,
  };
  return <BillView {...order} run={none} paymentMethod="cash" onPaymentMethod={none} onCollected={none} />;
}

test('the field for the receipt’s phone number stays until the whole number is typed', async () => {
  // Has to be set before rendering, because the bill view reads its starting choices once, on
  // mount. With both on and no valid number yet, the phone field is there from the start.
  usePosSettingsStore.setState({ whatsappReceiptEnabled: true, sendWhatsAppReceiptDefault: true });
  const row = { ...normalizeTableOrderRow(null), orderId: 'b'.repeat(24), sentItems: [dosa] };
  useDineInStore.setState({ tableOrders: { [TABLE]: row } });
  await renderInApp(<Bill />);
  // With the country code, the first ten digits look like a whole number.
  for (const typed of ['9198765432', '919876543210']) {
    // The field is looked up again on each pass. Had it gone after the first ten digits, the
    // second lookup would throw and the test would fail there.
    fireEvent.changeText(screen.getByLabelText('Customer mobile (10 digits)'), typed);
  }
  expect(useDineInStore.getState().tableOrders[TABLE]?.customerPhone).toBe('919876543210');
});
