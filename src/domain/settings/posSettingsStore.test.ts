/*
 * Checks the store of till settings: the ranges of its numbers, what it keeps on the device, and
 * what presets do to it and to the store for online orders. Both stores live as long as the
 * module, so they are put back before each test along with the sandbox that stands for the device.
 * Restarts are imitated by resetting the state, writing a record and rehydrating from it.
 */
import { sandbox } from '@/platform/sandbox';
import { storage } from '@/platform/storage';
import { useOnlineOrdersPrefsStore as online } from './onlineOrdersPrefsStore';
import { usePosSettingsStore as store } from './posSettingsStore';

const KEY = 'tavolex-pos-settings-v2';
/**
 * Taken before a test runs. It holds the setters too, which matters because `setState` with `true`
 * replaces the whole state.
 */
const initial = store.getState();
const settings = () => store.getState();

beforeEach(() => {
  sandbox.reset();
  store.setState(initial, true);
  online.setState({ autoPrintKot: false });
});

test('numbers stay within their range', () => {
  const results = (set: (value: number | string) => void, read: () => number, values: (number | string)[]) =>
    values.map((value) => {
      set(value);
      return read();
    });
  const { setBillCopies, setReviewQrSize, setLogoWidthPx, setKotBillDelaySeconds } = settings();
  // Text that is no number gives 1 and '3' is taken as 3. The range 1 to 5 is kept without
  // rounding, so 2.5 stays.
  expect(results(setBillCopies, () => settings().billCopies, [0, 'many', 9, -1, '3', 2.5])).toEqual([
    1, 1, 5, 1, 3, 2.5,
  ]);
  // A 0 doesn't end at the lower limit: it gives 64, while 30 is raised to 48 and 99 is cut to 80.
  expect(results(setReviewQrSize, () => settings().reviewQrSize, [0, 30, 99])).toEqual([64, 48, 80]);
  expect(results(setLogoWidthPx, () => settings().logoWidthPx, [0, 500])).toEqual([160, 180]);
  expect(results(setKotBillDelaySeconds, () => settings().kotBillDelaySeconds, [-2, 15, 'x'])).toEqual([
    0, 10, 0,
  ]);
});

test('settings survive a restart, but for the copies of a ticket', async () => {
  settings().setKotCopies(3);
  settings().setBillCopies(3);
  settings().setPrintOnSave(true);
  settings().setWhatsappDeliveryMode('cloud_api');
  const kept = JSON.parse((await storage.getItem(KEY)) ?? '');
  const fields = Object.entries(initial).filter(([, value]) => typeof value !== 'function');
  // Each field that isn't a function must be in the record, in the same order as in the state. A
  // field added to the store but not to the kept ones fails here.
  expect(Object.keys(kept.state)).toEqual(fields.map(([name]) => name));
  // A record may lack a field, which then has to come out with its default.
  delete kept.state.showPrintPreview;

  // The reset comes before the record is written, because `persist` saves on `setState` and would
  // put the defaults over it.
  store.setState(initial, true);
  await storage.setItem(KEY, JSON.stringify(kept));
  await store.persist.rehydrate();
  expect(settings()).toMatchObject({
    kotCopies: 1,
    billCopies: 3,
    printOnSave: true,
    showPrintPreview: false,
    whatsappDeliveryMode: 'cloud_api',
  });
  expect(JSON.parse((await storage.getItem(KEY)) ?? '').state.kotCopies).toBe(1);
});

test.each([
  ['a broken record', '{"state":{"billCo', null],
  ['a storage that fails', '{}', 'disk error'],
])('%s leaves the defaults, and nobody waits for it for ever', async (_name, text, failure) => {
  await storage.setItem(KEY, text);
  sandbox.fail('storage.getItem', failure);
  await store.persist.rehydrate();
  // Hydration has to count as finished even after a failure, so that code waiting for it goes on
  // with the default of 1 copy.
  expect([store.persist.hasHydrated(), settings().billCopies]).toEqual([true, 1]);
});

test('a preset changes its own settings and the tickets of online orders', () => {
  // The preset 'restaurant' doesn't mention the preview, so this value has to survive it.
  settings().setShowPrintPreview(true);
  settings().applyPreset('restaurant');
  expect(settings()).toMatchObject({
    activePreset: 'restaurant',
    kotSeparateByCategory: true,
    directCollect: false,
    showPrintPreview: true,
  });
  expect(online.getState().autoPrintKot).toBe(true);

  settings().applyPreset('minimal');
  expect([settings().autoPrintKot, online.getState().autoPrintKot]).toEqual([false, false]);

  // An unknown name changes no setting, yet it is still noted as the active preset.
  const before = { ...settings(), activePreset: 'constructor' };
  settings().applyPreset('constructor');
  expect(settings()).toEqual(before);
});

test.each([
  [true, true],
  [false, false],
])('"minimal" leaves tickets for guests’ orders as the user set them: %p', (wasOn, isOn) => {
  // With this flag set, the value in the store for online orders outlasts the preset, and the
  // till's own setting follows it. In the first case the till's is off beforehand, so its final
  // true comes from there.
  settings().setGuestQrAutoPrintKotTouched(true);
  settings().setAutoPrintKot(false);
  online.setState({ autoPrintKot: wasOn });
  settings().applyPreset('minimal');
  expect([settings().autoPrintKot, online.getState().autoPrintKot]).toEqual([isOn, isOn]);
  expect(settings().autoPrintBill).toBe(false);
});
