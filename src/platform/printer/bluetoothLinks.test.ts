/*
 * Runs the Bluetooth links together with the real reconnector against a fake radio, on a fake
 * clock. The tests follow a link through opening, checking, sending, breaking and letting go, and
 * judge it by the calls the radio gets and the ticket bytes that reach the paper. Time passes only
 * when a test advances it, so the waits cost nothing.
 */
import { BluetoothLinks } from './bluetoothLinks';
import { Reconnector } from './reconnector';

const ADDRESS = '00:11:22:33:44:55';
/**
 * Longer than two pieces of 2048 bytes, so it goes out as 2048, 2048 and 904.
 */
const TICKET = new Uint8Array(5000).fill(65);
const LIMITS = { connectMs: 5_000, sendMs: () => 10_000 };

const never = new Promise<never>(() => {});

/** A printer that notes what it is sent; its answers can be replaced. */
function startPrinter() {
  const paper: number[] = [];
  const radio = {
    connect: jest.fn(async (): Promise<void> => {}),
    disconnect: jest.fn(async (): Promise<void> => {}),
    write: jest.fn(async (_: string, bytes: Uint8Array): Promise<void> => {
      // Only ticket bytes count, so the command that checks an open link leaves no trace on the
      // paper.
      paper.push(...bytes.filter((byte) => byte === 65));
    }),
  };
  const found = jest.fn();
  const app = { isInFront: true };
  // The reconnector and the links need each other. `reach` may name `links` before it is declared,
  // because it runs only after both exist.
  const reconnector: Reconnector = new Reconnector({
    reach: (address) => links.connect(address),
    isAppInFront: () => app.isInFront,
    onFound: found,
  });
  const links = new BluetoothLinks(radio, reconnector, LIMITS);
  return { paper, radio, found, app, links };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the link stays open from ticket to ticket', async () => {
  const { links, radio, paper } = startPrinter();
  await links.send(ADDRESS, TICKET);
  // The second ticket finds the link open: it is checked with a short write instead of being
  // connected again.
  await links.send(ADDRESS, TICKET);
  expect(radio.connect).toHaveBeenCalledTimes(1);
  expect(paper).toHaveLength(10_000);
});

test('a link that broke unnoticed is opened anew before the ticket, which is printed once', async () => {
  const { links, radio, paper } = startPrinter();
  await links.connect(ADDRESS);
  // This hits the check that precedes the ticket, not the ticket itself, so reconnecting can't
  // print anything twice.
  radio.write.mockRejectedValueOnce(new Error('Broken pipe'));
  await links.send(ADDRESS, TICKET);
  expect(radio.connect).toHaveBeenCalledTimes(2);
  expect(paper).toHaveLength(5000);
});

test('a ticket that breaks off is reported as possibly printed, and nothing of it follows', async () => {
  const { links, radio, paper } = startPrinter();
  await links.connect(ADDRESS);
  let goOn = () => {};
  // The first write is the check of the link; the second, the ticket's first piece, hangs until
  // `goOn`.
  radio.write
    .mockImplementationOnce(async () => {})
    .mockImplementationOnce(
      () =>
        new Promise((resolve) => {
          goOn = resolve;
        }),
    );
  // The expectation is attached before the clock moves, or the rejection would come with nobody
  // handling it.
  const sent = expect(links.send(ADDRESS, TICKET)).rejects.toMatchObject({ nothingSent: false });
  await jest.advanceTimersByTimeAsync(10_000);
  await sent;
  // The hung piece ends after the caller was told of the failure. The loop must then stop instead
  // of sending the other two pieces.
  goOn();
  await jest.advanceTimersByTimeAsync(0);
  expect(paper).toHaveLength(0);
});

test('a connect that hangs is given up, and joined by the next one', async () => {
  const { links, radio } = startPrinter();
  radio.connect.mockReturnValue(never);
  // Each caller gives up after 5 seconds, but the attempt itself remains pending, so the second
  // round joins it and the radio is asked once.
  for (let round = 0; round < 2; round++) {
    const result = expect(links.connect(ADDRESS)).rejects.toMatchObject({ nothingSent: true });
    await jest.advanceTimersByTimeAsync(5_000);
    await result;
  }
  expect(radio.connect).toHaveBeenCalledTimes(1);
});

test('a lost printer is looked for while the app is in front, and announced once', async () => {
  const { links, radio, found, app } = startPrinter();
  await links.connect(ADDRESS);
  // Forgets the call that opened the link but keeps the fake's behaviour, so the counts below
  // cover the search alone.
  radio.connect.mockClear();
  radio.connect.mockRejectedValueOnce(new Error('off'));
  links.linkLost(ADDRESS);
  await jest.advanceTimersByTimeAsync(5_000);
  expect(radio.connect).toHaveBeenCalledTimes(1);
  app.isInFront = false;
  // In the background the search makes no attempt, so the count stays at 1.
  await jest.advanceTimersByTimeAsync(15_000);
  app.isInFront = true;
  expect(radio.connect).toHaveBeenCalledTimes(1);
  await jest.advanceTimersByTimeAsync(30_000);
  expect(found.mock.calls).toEqual([[ADDRESS]]);
  // Once the printer is found, the search has to end: the count stays at 2, one failed attempt and
  // one successful.
  await jest.advanceTimersByTimeAsync(300_000);
  expect(radio.connect).toHaveBeenCalledTimes(2);
});

test('a printer that was let go of is not looked for', async () => {
  const { links, radio, found } = startPrinter();
  await links.connect(ADDRESS);
  // Three ways of letting go follow: while the printer is being looked for, before the radio
  // reports the loss, and with null for all printers at once.
  links.linkLost(ADDRESS);
  await links.disconnect(ADDRESS);
  await links.connect(ADDRESS);
  await links.disconnect(ADDRESS);
  // The radio reports a link that was closed on purpose too.
  links.linkLost(ADDRESS);
  await links.connect('00:00:00:00:00:01');
  links.linkLost('00:00:00:00:00:01');
  await links.disconnect(null);
  radio.connect.mockClear();
  await jest.advanceTimersByTimeAsync(300_000);
  expect(radio.connect).not.toHaveBeenCalled();
  expect(found).not.toHaveBeenCalled();
  expect(links.addresses()).toEqual([]);
});
