/*
 * Runs the app's built Android script on a simulated phone against a sandbox server. Each test
 * gets a new sandbox and phone, starts the script and mostly acts through the texts on the screen.
 * Results are read where they arrive: at the sandbox's printers, in its data, or in the calls that
 * the phone recorded. The phone's clock moves only when a test lets time pass, so a promise that
 * depends on the app's timers needs `pass` or `until` running beside it.
 */
import { type Sandbox, startSandbox } from '@sandbox/index';
import type { Order } from '@sandbox/orders/types';
import type { PrinterModule } from '@/platform/printer/types';
import type * as device from '@/platform/types';
import { androidScript } from '../../scripts/androidBuild';
import { signInElsewhere } from '../harness/people';
import { Phone } from './phone';
import type { Run } from './runningApp';

// Jest counts real time here. The limits given to `until` and `pass` count the phone's clock,
// which stands still while the network is awaited.
jest.setTimeout(60_000);

const NIGHT_MS = 12 * 60 * 60_000;

let script: string;
let sandbox: Sandbox;
let phone: Phone;

beforeAll(async () => {
  // The script is built once for all tests, with a limit of ten minutes of its own instead of the
  // one above.
  script = await androidScript();
}, 10 * 60_000);
beforeEach(async () => {
  // The sandbox has to be up first: the phone's constructor reads its address and the ports of its
  // printers.
  sandbox = await startSandbox();
  phone = new Phone(script, sandbox, { hasPush: true });
});
afterEach(async () => {
  // Ending the app clears its timers and closes its connections before the server goes away. The
  // faults come last, so that a failure there leaves nothing running.
  phone.end();
  await sandbox.close();
  expect([...phone.faults]).toEqual([]);
});

/**
 * Asks the sandbox itself for something, past the app and its clock. The result is the `data`
 * field of the reply, and `T` is the caller's word for its shape.
 */
async function control<T>(name: string, body: object): Promise<T> {
  const response = await fetch(`${sandbox.url}/__sandbox/${name}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  return ((await response.json()) as { data: T }).data;
}

/**
 * Finds bills as well as kitchen tickets, since both name the dish: one sale gives two jobs.
 */
const ticketsWith = (text: string) => sandbox.printers.jobs().filter((job) => job.text.includes(text));

test('the app starts, a cashier signs in and sells a dish, and its ticket and bill come out', async () => {
  const app = phone.start();
  app.open();
  await app.signIn('cashier');
  await app.tap('Add Dal Tadka');
  await app.tap('Review order and bill');
  await app.tap('Cash');
  // A tap needs exactly this text, so this also checks the total that the app has worked out.
  await app.tap('Collect ₹189');
  await app.until(() => expect(ticketsWith('Dal Tadka')).toHaveLength(2));
  const [ticket, bill] = ticketsWith('Dal Tadka');
  // These are the ports by which the app knows its printers: 9101 is the kitchen and 9100 is
  // billing. The kitchen ticket has to come before the bill.
  expect([ticket!.port, bill!.port]).toEqual([9101, 9100]);
  expect([ticket!.unknown, bill!.unknown]).toEqual([[], []]);
  expect(bill!.text).toMatch(/Bill INV-\d{8}-/);
});

test('quick taps sell as the guest pays, and a second one on the same spot chooses nothing', async () => {
  const app = phone.start();
  app.open();
  await app.signIn('cashier');
  // The sandbox may have orders already. Cutting off as many as there were leaves those of this
  // test.
  const before = sandbox.world.orders.everything().length;
  const sales = () => sandbox.world.orders.everything().slice(before);
  // Goes past `app.tap`, which would first let 700 ms pass. Here only 300 ms lie between two taps,
  // and each lands at a given place, so that the app can tell a repeated tap from a new choice.
  const tapQuickly = async (name: string, ...place: [number, number]) => {
    app.screen.tap(name, place);
    await app.pass(300);
  };
  await app.tap('Add Dal Tadka');
  await app.pass(1_000);
  await tapQuickly('Review order and bill', 290, 690);
  // Only 10 across and 10 down from the tap before, so it counts as the same spot and must not
  // choose a way to pay.
  await tapQuickly('Card', 300, 700);
  await tapQuickly('Collect ₹189', 180, 740);
  // Gives a wrong sale the time to reach the server. Without this the empty list would prove
  // little.
  await app.pass(5_000);
  expect(sales()).toEqual([]);
  await app.tap('Close');
  await app.pass(1_000);
  await tapQuickly('Review order and bill', 290, 690);
  // This time the tap lies 150 across from the one before, so it counts although it comes just as
  // quickly.
  await tapQuickly('UPI', 140, 680);
  await tapQuickly('Request ₹189 via UPI', 180, 740);
  await app.until(() => expect(sales()).toMatchObject([{ paymentMethod: 'upi', paymentStatus: 'paid' }]));
});

describe('while the app is closed', () => {
  /** Somebody has used the app and left it, and then the system has ended it. */
  beforeEach(async () => {
    const app = phone.start();
    app.open();
    await app.signIn('cashier');
    // The server must know this phone's push binding before the app ends, or a later order would
    // have no message for it.
    await app.until(() => expect(sandbox.world.pushBindings.everything()).toHaveLength(1));
    await app.pass(5_000);
    // What the app has stored belongs to the phone and outlives this run, so the next start finds
    // the cashier's sign-in.
    phone.end();
  });

  /** A guest orders, staff accept on another device, and the push service has a message for this one. */
  async function orderAt(tableNumber: string): Promise<Record<string, string>> {
    const items = [{ name: 'Masala Dosa', quantity: 2 }];
    const guest = { via: 'table', tableNumber, customerName: 'Meera', items };
    const { _id } = await control<Order>('guest/order', guest);
    const send = await signInElsewhere(sandbox, 'owner');
    await send('PUT', `/orders/${_id}/status`, { status: 'confirmed' });
    // Nothing is delivered to the phone by itself. The newest message is taken from the sandbox,
    // and the test hands it over with `receive`.
    return sandbox.world.pushMessages.everything().at(-1)!.data;
  }

  /** Starts the script without a screen, as the system does for a push message, which arrives a second later. */
  async function wake(work: (app: ReturnType<Phone['start']>) => Promise<void>) {
    // Empties the list in place, so that later counts cover this run only. The background task's
    // registration goes too, and `receive` looks for it there: the new run has to register again
    // within the second that follows.
    phone.calls.length = 0;
    const app = phone.start();
    await app.pass(1_000);
    await work(app);
    // The recorded calls stay after the end, so tests can still count them.
    phone.end();
  }

  test('a guest’s order is printed, shown and announced, each time once, also the next morning', async () => {
    for (const [index, table] of ['1', '12A'].entries()) {
      const message = await orderAt(table);
      await wake((app) => app.receive(message));
      // The printers keep their jobs over both rounds, so one ticket is expected after the first
      // and two after the second. The phone's calls start empty at each wake and stay at one.
      expect(ticketsWith('Masala Dosa')).toHaveLength(index + 1);
      expect(phone.callsOf('ExpoNotificationScheduler.scheduleNotificationAsync')).toHaveLength(1);
      expect(phone.callsOf('ExpoSpeech.speak')).toHaveLength(1);
      // The phone and the sandbox have separate clocks. Both move by twelve hours, or they would
      // disagree about the time of the next order.
      phone.clock.now += NIGHT_MS;
      await control('clock', { advanceMs: NIGHT_MS });
    }
  });

  test('"Print KOT now" on its notification prints one ticket', async () => {
    const message = await orderAt('1');
    await wake((app) => app.receive(message));
    // Has to be taken before the next `wake`, which empties the calls. Its arguments carry the
    // identifier and data that the button's event needs.
    const [notification] = phone.callsOf('ExpoNotificationScheduler.scheduleNotificationAsync');
    await wake((app) => app.tapButton('print_now', notification!));
    // One ticket came with the message and one from the button.
    expect(ticketsWith('Masala Dosa')).toHaveLength(2);
  });
});

/** What a screen shows when its content isn't loaded, or when owners may not open it. */
const NOT_LOADED = /^Loading|^(Retry|Try again|Back to Billing)$/;
/**
 * Gives a newly opened screen time to start its requests. If the count of running fetches were
 * read at once, it could be zero because none had begun.
 */
const MOMENT_MS = 200;

test('every screen opens, and what it shows is loaded', async () => {
  const { world } = sandbox;
  const purchaseOrderId = world.purchases.everything()[0]!._id;
  // Screens that need parameters get them here, mostly from the first entries of the sandbox. The
  // others are opened with none.
  const parameters: Record<string, object> = {
    CrmCustomerDetail: { customerId: world.customers.everything()[0]!._id },
    InventoryMasterForm: { masterType: 'units' },
    InventoryMasterList: { masterType: 'units' },
    MenuItemRecipe: {
      menuItemId: world.dishes.everything()[0]!._id,
      menuItemName: 'Dosa',
      menuItemPrice: 90,
    },
    PurchaseEntryDetail: { purchaseEntryId: world.purchaseEntries.everything()[0]!._id },
    PurchaseOrderDetail: { purchaseOrderId },
    PurchaseOrderReceive: { purchaseOrderId },
    RawMaterialDetail: { materialId: world.materials.everything()[0]!._id },
  };
  const tabs = ['Orders', 'Reports', 'Settings'];
  const app = phone.start();
  app.open();
  await app.signIn('owner');
  await app.until(() => app.screen.find('Add Dal Tadka'));
  const navigation = app.part('navigationRef') as Record<'navigate' | 'goBack', Run>;
  const queryClient = app.part('queryClient') as Record<'isFetching', Run>;
  const failures: string[] = [];
  // The names of the screens come from the app, so a new one is visited without a change here,
  // unless it needs parameters. Tabs lie inside "Main" and are reached through it.
  for (const name of [...tabs, ...Object.keys(app.part('screens') as object)]) {
    // Texts of the screen underneath can still be found while another lies on top. They are taken
    // away below, so that they don't pass for content of the new one.
    const below = new Set(app.screen.texts());
    if (tabs.includes(name)) navigation.navigate('Main', { screen: name });
    else navigation.navigate(name, parameters[name]);
    const shown = () => app.screen.texts().filter((text) => !below.has(text));
    await app.pass(MOMENT_MS);
    await app.until(() => expect(queryClient.isFetching()).toBe(0));
    // Fewer than two new texts counts as an empty screen. "Loading" is enough at the start of a
    // text, while "Retry" must be all of it. Failures are gathered, so one run names every screen
    // concerned.
    if (shown().length < 2 || shown().some((text) => NOT_LOADED.test(text)))
      failures.push(`${name}: ${shown().join(' | ')}`);
    // Returns to the same starting point, so that the next comparison begins with the same texts
    // underneath.
    navigation.goBack();
    await app.pass(MOMENT_MS);
  }
  expect(failures).toEqual([]);
});

test('a photo from the phone reaches the menu', async () => {
  const app = phone.start();
  app.open();
  await app.signIn('owner');
  await app.until(() => app.screen.find('Add Dal Tadka'));
  const photos = app.part('photos') as device.Photos;
  const save = app.part('updateMenuItemWithOptionalImage') as Run;
  const [dish] = sandbox.world.dishes.everything();
  // Kept before saving, because the sandbox changes this same dish.
  const { image } = dish!;
  const saving = photos.pickImage({ quality: 1 }).then((picked) => save(dish!._id, {}, picked, 'key'));
  // Saving alone could wait for ever, as the app's timers need the clock to move. The race ends
  // when saving does, or after a minute of the phone's time.
  await Promise.race([saving, app.pass(60_000)]);
  expect(dish!.image).not.toBe(image);
  const headers = { 'content-type': expect.stringContaining('multipart/form-data') };
  expect(sandbox.world.log.list({ method: 'PUT', path: '/menu/*' })).toMatchObject([
    { headers, status: 200 },
  ]);
});

test('a dish in an Indian script is drawn with the fonts that the app brings along', async () => {
  const app = phone.start();
  // Prints without opening the app, so no screen is needed for drawing the script.
  const { printKOT } = app.part('TavolexPrinter') as PrinterModule;
  const items = [{ name: 'मसाला डोसा', quantity: 2, price: 120 }];
  const order = { orderNumber: '17', tokenNumber: '17', tableName: 'T5', items };
  const printing = printKOT({ address: 'tcp://127.0.0.1:9101', paperWidth: 42, ...order });
  await Promise.race([printing, app.pass(60_000)]);
  // The dish arrives as a picture, while the order number stays text, by which the ticket is
  // found.
  expect(ticketsWith('Order 17')).toMatchObject([{ text: expect.stringContaining('[picture'), unknown: [] }]);
});

test('Android’s back button asks before typed lines are lost', async () => {
  const app = phone.start();
  app.open();
  await app.signIn('owner');
  await app.tap('Menu');
  await app.tap('Purchase orders');
  await app.tap('Create purchase order');
  await app.until(() => app.screen.find('Order items'));
  // Nothing has been entered yet, so going back must leave at once, without a question.
  await app.goBack();
  await app.until(() => expect(app.screen.texts()).not.toContain('Order items'));
  await app.tap('Create purchase order');
  await app.type('Search ingredients to add…', 'Butter');
  await app.tap('Butter');
  await app.until(() => app.screen.find('Delete: Butter'));
  await app.goBack();
  await app.tap('Cancel');
  // Leaving would take a moment to show, so the line is looked for only after a second.
  await app.pass(1_000);
  expect(app.screen.texts()).toContain('Delete: Butter');
  await app.goBack();
  await app.tap('Leave');
  await app.until(() => expect(app.screen.texts()).not.toContain('Order items'));
});

test('Android’s pages for an update tell when the user is back', async () => {
  const app = phone.start();
  const installer = app.part('installer') as device.Installer;
  let returns = 0;
  const count = () => {
    returns += 1;
  };
  // Neither call is awaited: both can only finish while `until` below moves the clock. The count
  // must be exactly two, one return for each.
  void installer.openInstallPermissionSettings().then(count);
  void installer.installApk(__filename).then(count);
  await app.until(() => expect(returns).toBe(2), 1_000);
});

/**
 * The names are those under which the app exports its parts, since the test looks each one up by
 * its property name.
 */
interface DeviceLayer {
  appearance: device.AppearanceModule;
  biometrics: device.Biometrics;
  clipboard: device.Clipboard;
  files: device.Files;
  haptics: device.Haptics;
  ids: device.Ids;
  installer: device.Installer;
  links: device.Links;
  location: device.LocationModule;
  network: device.Network;
  pdf: device.Pdf;
  permissions: device.Permissions;
  photos: device.Photos;
  push: device.Push;
  screenLight: device.ScreenLight;
  secureStore: device.SecureStore;
  share: device.Share;
  sound: device.Sound;
  speech: device.Speech;
  splash: device.Splash;
  storage: device.Storage;
  TavolexPrinter: PrinterModule;
}

const FILE = __filename;
const BLUETOOTH_PRINTER = { address: '00:11:22:33:44:55' };

/**
 * Gives functions instead of running the calls, so that each operation starts at its turn and its
 * error can be caught on its own.
 */
const everyOperation = (on: DeviceLayer): (() => unknown)[] => [
  () => on.appearance.systemScheme(),
  () => on.appearance.forceLight(),
  () => on.biometrics.hasHardware(),
  () => on.biometrics.isEnrolled(),
  () => on.biometrics.kinds(),
  () => on.biometrics.prompt({ message: 'Unlock', cancelLabel: 'Cancel' }),
  () => on.clipboard.setText('text'),
  () => on.files.info(FILE),
  () => on.files.copy(FILE, `${FILE}.copy`),
  () => on.files.readBytes(FILE),
  () => on.files.readBase64(FILE),
  () => on.files.writeBase64(FILE, 'AA=='),
  () => on.files.writeText(FILE, 'text'),
  () => on.files.remove(FILE),
  () => on.files.sharedDir(),
  () => on.files.clearSharedDir(),
  async () => {
    // Pausing first is what makes resuming possible, and the resume is among the calls expected at
    // the end.
    const transfer = on.files.download('https://tavolex.example/app.apk', FILE);
    await transfer.pause();
    await transfer.resume();
  },
  () => on.haptics.impact('light'),
  () => on.haptics.notify('success'),
  () => on.haptics.selection(),
  () => on.haptics.vibrate([0, 100]),
  () => on.ids.uuid(),
  () => on.ids.randomBytes(8),
  () => on.ids.sha256Hex('text'),
  () => on.ids.sha256File(FILE),
  () => on.installer.installApk(FILE),
  () => on.installer.canInstallPackages(),
  () => on.installer.openInstallPermissionSettings(),
  () => on.links.canOpen('tel:1'),
  () => on.links.open('tel:1'),
  () => on.links.openAppSettings(),
  () => on.location.requestForeground(),
  () => on.location.current('high'),
  () => on.network.configure(),
  () => on.network.read(),
  () => on.pdf.fromHtml('<p>Bill</p>'),
  () => on.permissions.check('BLUETOOTH_SCAN'),
  () => on.permissions.request(['BLUETOOTH_SCAN']),
  () => on.photos.requestLibrary(),
  () => on.photos.pickImage({ quality: 1 }),
  () => on.photos.imageSize(FILE),
  () => on.photos.crop(FILE, { originX: 0, originY: 0, width: 1, height: 1 }, 1),
  () => on.photos.resize(FILE, 1, 1),
  () => on.push.requestPermission(),
  () => on.push.getToken(),
  () => on.push.onToken(() => {}),
  () => on.screenLight.keepOn()(),
  () => on.secureStore.set('key', 'text'),
  () => on.secureStore.get('key'),
  () => on.secureStore.remove('key'),
  () => on.share.text({ message: 'text' }),
  () => on.share.fileAvailable(),
  () => on.share.file(FILE, { mimeType: 'image/jpeg' }),
  () => on.sound.playChime(),
  () => on.speech.speak('text', { language: 'en-US' }),
  () => on.speech.stop(),
  () => on.splash.keep(),
  () => on.splash.setFade(1),
  () => on.splash.hide(),
  () => on.storage.multiSet([['key', 'text']]),
  () => on.storage.getAllKeys(),
  () => on.storage.multiRemove(['key']),
  () => on.TavolexPrinter.isBluetoothEnabled(),
  () => on.TavolexPrinter.openBluetoothSettings(),
  () => on.TavolexPrinter.getPairedDevices(),
  () => on.TavolexPrinter.discoverDevices(),
  () => on.TavolexPrinter.printSimpleTest(BLUETOOTH_PRINTER),
  () => on.TavolexPrinter.disconnect(null),
  () => on.TavolexPrinter.consumePendingQrNotificationAction(),
];

test('a build knows whether it has a push service, and reports crashes only with a key for that', async () => {
  const report = async (build: ConstructorParameters<typeof Phone>[2]) => {
    // The settings are packed into the phone when it is made, so each build needs a new one.
    // Storing it in `phone` lets `afterEach` end it and check its faults.
    phone = new Phone(script, sandbox, build);
    const app = phone.start();
    (app.part('crash') as device.Crash).exception(new Error('Broken'));
    await app.pass(5_000);
    phone.end();
    const hasPush = (app.part('push') as device.Push).available();
    return [hasPush, phone.callsOf('RNSentry.captureEnvelope').length];
  };
  expect(await report({})).toEqual([false, 0]);
  expect(await report({ hasPush: true, crashKey: 'https://key@crashes.example/1' })).toEqual([true, 1]);
});

/**
 * The last call of each operation of the device layer: if one is missing, an operation has stopped before without an error.
 */
const LAST_CALLS = [
  'ExpoAudio.play',
  'ExpoCrypto.digest',
  'ExpoKeepAwake.activate',
  'ExpoKeepAwake.deactivate',
  'FileSystem.delete',
  'FileSystem.resume',
  'RNBluetoothClassic.disconnectFromDevice',
  'RNBluetoothClassic.isBluetoothEnabled',
  'RNBluetoothClassic.writeToDevice',
];

test('every operation of the device layer finds its native half', async () => {
  const app = phone.start();
  // Looks up a part of the app at the moment an operation reads it, so one object serves for the
  // whole layer.
  const layer = new Proxy({}, { get: (_, name) => app.part(String(name)) }) as DeviceLayer;
  const failures: string[] = [];
  for (const operation of everyOperation(layer)) {
    // Most modules answer nothing here, so some operations fail. Only missing functions and modules count.
    await Promise.race([Promise.resolve().then(operation), app.pass(20_000)]).catch((error) => {
      if (/not a function|not a constructor|Cannot find/.test(String(error))) failures.push(String(error));
    });
  }
  expect(failures).toEqual([]);
  // Order, repeats and further calls don't matter here, only that none of the listed ones is
  // missing.
  expect(phone.calls.map(({ name }) => name)).toEqual(expect.arrayContaining(LAST_CALLS));
});
