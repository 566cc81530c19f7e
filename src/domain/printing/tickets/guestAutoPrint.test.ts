import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import {
  isGuestQrAutoPrintKotEnabled,
  setAutoPrintKotForAll,
  setGuestQrAutoPrintKotEnabled,
} from './guestAutoPrint';

const initial = usePosSettingsStore.getState();
const settings = () => usePosSettingsStore.getState();
/** Whether tickets print by themselves: the till's own, and those of guests' orders. */
const printing = () => [settings().autoPrintKot, isGuestQrAutoPrintKotEnabled()];

beforeEach(() => {
  usePosSettingsStore.setState(initial, true);
  settings().setAutoPrintKot(true);
});

test.each<[string, () => void]>([
  ['the same switch', () => setGuestQrAutoPrintKotEnabled(true)],
  ['"Auto print KOT", off and on', () => [false, true].forEach(setAutoPrintKotForAll)],
  ['the mode "Fast billing"', () => settings().applyPreset('fast')],
  ['the mode "Restaurant"', () => settings().applyPreset('restaurant')],
])(
  'switched off beside a guest’s order, only guests’ tickets stop, and they come back by %s',
  (_way, switchOn) => {
    setGuestQrAutoPrintKotEnabled(false);
    expect(printing()).toEqual([true, false]);
    switchOn();
    expect(printing()).toEqual([true, true]);
  },
);

test('"Auto print KOT" rules all tickets, and brings back those that "Manual printing" had switched off', () => {
  // Whoever wants guests' tickets keeps them in this mode, unless he has switched them off since.
  setGuestQrAutoPrintKotEnabled(true);
  setGuestQrAutoPrintKotEnabled(false);
  settings().applyPreset('minimal');
  expect([...printing(), settings().printKotOnOrderSave]).toEqual([false, false, false]);
  setAutoPrintKotForAll(true);
  expect([...printing(), settings().printKotOnOrderSave]).toEqual([true, true, true]);
  expect(settings().activePreset).toBeNull();
  setAutoPrintKotForAll(false);
  expect(printing()).toEqual([false, false]);
});
