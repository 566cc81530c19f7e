/*
 * Plays devices, guests and staff against a fresh bench for each test and checks which kitchen
 * tickets are offered, what they hold and who may print them. Setup keeps one seeded ticket and
 * swaps the restaurant event sender for a recorder, which fills `told` and `announced`. The
 * helpers wrap the HTTP calls, so a test reads as claims, reports and jumps of the clock.
 * `pending` answers newest first, and the tests rely on that order when they name tickets `newer`
 * and `older`.
 */
import { seedId } from '../core/seeding';
import { type Bench, openBench } from '../testing/bench';
import { repeatUnprinted } from './repeats';

let bench: Bench;
let told: string[];
/** What the new tickets held when devices were told of them. */
let announced: string[][];
const orderId = seedId('orders', 1048);

beforeEach(async () => {
  bench = await openBench();
  const { printJobs } = bench.world;
  // The ticket kept here belongs to order 1049. The other seeded ones would show up in every
  // unfiltered `pending` call.
  printJobs.replaceAll(printJobs.everything().slice(0, 1));
  told = [];
  announced = [];
  bench.world.events.toRestaurant = (_id, event, payload) => {
    told.push(event);
    // This event goes out for a new ticket but not for a repeat, so `announced` gets one entry per
    // ticket, with the lines it held at that moment.
    if (event === 'kotPrintRequested') {
      const { lines } = payload as { lines: { snapshotName: string; quantity: number }[] };
      announced.push(lines.map((line) => `${line.quantity} ${line.snapshotName}`));
    }
  };
});

const advance = (seconds: number) => bench.nobody.post('/__sandbox/clock', { advanceMs: seconds * 1000 });
const claim = async (claimKey: string, deviceId: string) =>
  (await bench.as(5).post('/print-jobs/claim-key', { claimKey, deviceId })).body.claimed;
const release = (claimKey: string, deviceId: string) =>
  bench.as(5).post('/print-jobs/release-key', { claimKey, deviceId });
const report = (id: string, result: string, body = {}) =>
  bench.as(5).post(`/print-jobs/${id}/${result}`, body);

/**
 * The part of `ticketView` that the tests read.
 */
interface Job {
  _id: string;
  kotType: string;
  status: string;
  dispatchKey: string;
  payload: { items: { snapshotName: string; quantity: number }[] };
}
const pending = async (query = ''): Promise<Job[]> =>
  (await bench.as(5).get(`/print-jobs/pending${query}`)).body.data;
/**
 * A ticket without lines gives an empty string, a missing job gives undefined, so the two can be
 * told apart.
 */
const contentOf = (job: Job | undefined) =>
  job?.payload.items.map((line) => `${line.quantity} ${line.snapshotName}`).join(', ');

/**
 * Needs both steps: the guest's add-on waits until staff accept it, and the ticket comes with the
 * acceptance.
 */
const guestAdds = async (name: string) => {
  await bench.nobody.post('/__sandbox/guest/add-on', { orderId, items: [{ name, quantity: 1 }] });
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
};

test('one device holds a key, for 180 seconds or for good', async () => {
  const [job] = await pending();
  const key = job!.dispatchKey;
  const answers = await Promise.all(['a', 'b', 'c'].map((deviceId) => claim(key, deviceId)));
  expect(answers).toEqual([true, false, false]);
  expect([await claim(key, 'a'), (await pending())[0]?.status]).toEqual([true, 'PROCESSING']);

  // A release by a device that doesn't hold the key changes nothing.
  await release(key, 'b');
  expect(await claim(key, 'b')).toBe(false);
  await release(key, 'a');
  expect(await claim(key, 'b')).toBe(true);
  await advance(179);
  expect(await claim(key, 'a')).toBe(false);
  // 179 + 2 = 181 seconds since b's claim, which is past the lease of 180.
  await advance(2);
  expect(await claim(key, 'a')).toBe(true);

  await report(job!._id, 'success');
  await advance(3600);
  // Success made the claim permanent, so neither the hour nor the release frees it, and its holder
  // still gets true.
  await release(key, 'a');
  expect([await claim(key, 'b'), await claim(key, 'a')]).toEqual([false, true]);
  expect(await pending()).toEqual([]);
});

test('a key can be claimed before its ticket exists', async () => {
  // The key of a NEW ticket contains no version, so a device can build it before staff accept the
  // order.
  const key = `qr-kot:${seedId('orders', 1047)}:NEW`;
  expect(await claim(key, 'a')).toBe(true);
  await bench.as(6).put(`/orders/${seedId('orders', 1047)}/status`, { status: 'confirmed' });
  expect((await pending(`?dispatchKey=${key}`))[0]?.status).toBe('PROCESSING');
  expect([await claim(key, 'b'), await claim(key, 'a')]).toEqual([false, true]);
});

test('a ticket stays until it is printed', async () => {
  const [job] = await pending();
  await claim(job!.dispatchKey, 'a');
  // The 7 sent here is ignored: the server adds 1 to its own count, which was 0. Failing also
  // frees the key, so b can claim it at once.
  await report(job!._id, 'fail', { retryCount: 7, failureReason: 'BLUETOOTH_DISCONNECTED' });
  expect(await pending()).toMatchObject([
    { status: 'FAILED', retryCount: 1, failureReason: 'BLUETOOTH_DISCONNECTED' },
  ]);
  expect(told).toEqual(['kotPrintFailed']);
  expect(await claim(job!.dispatchKey, 'b')).toBe(true);
  await report(job!._id, 'success');
  // The second report finds the ticket closed and must not add its lines to `lastPrintedItems`
  // again. The late failure below must not reopen it either.
  await report(job!._id, 'success');
  const { data } = (await bench.as(5).get(`/orders/${seedId('orders', 1049)}`)).body;
  expect(data.lastPrintedItems).toEqual(data.items);
  await report(job!._id, 'fail');
  expect(await pending()).toEqual([]);
});

test('each add-on has a ticket with its own lines', async () => {
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
  await guestAdds('Rasmalai');
  expect((await pending(`?orderId=${orderId}`)).map(contentOf)).toEqual(['1 Rasmalai', '2 Gulab Jamun']);
});

test('what is taken off an order leaves its tickets for good', async () => {
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
  const tickets = [];
  // The ticket starts with 2. Asking for 1 trims it to 1; asking for 5 leaves that one alone and
  // queues a new ticket of 4; asking for 4 takes the surplus 1 off the newest ticket, so 4 becomes
  // 3.
  for (const quantity of [1, 5, 4]) {
    const body = { orderId, type: 'modify', changes: [{ name: 'Gulab Jamun', quantity }] };
    const { data } = (await bench.nobody.post('/__sandbox/guest/request', body)).body;
    const { requestId } = data.pendingCustomerRequest;
    await bench.as(6).post(`/orders/${orderId}/requests/${requestId}/accept`, {});
    tickets.push((await pending(`?orderId=${orderId}`)).map(contentOf));
  }
  expect(tickets).toEqual([
    ['1 Gulab Jamun'],
    ['4 Gulab Jamun', '1 Gulab Jamun'],
    ['3 Gulab Jamun', '1 Gulab Jamun'],
  ]);
});

/**
 * Makes a guest add-on ticket work out its lines from the order, less what is printed or left to
 * other tickets, instead of showing its own lines.
 */
const holdUnprinted = () => bench.nobody.patch('/__sandbox/options', { addOnJobItems: 'unprinted' });

test('on other servers a newer add-on ticket holds what older ones did not print, and nothing twice', async () => {
  await holdUnprinted();
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
  await guestAdds('Rasmalai');
  const [newer, older] = await pending(`?orderId=${orderId}`);
  expect([contentOf(newer), contentOf(older)]).toEqual(['2 Gulab Jamun, 1 Rasmalai', '2 Gulab Jamun']);

  // While another device prints the older one, its lines are left to it.
  await claim(older!.dispatchKey, 'a');
  expect(contentOf((await pending(`?dispatchKey=${newer!.dispatchKey}`))[0])).toBe('1 Rasmalai');
  await release(older!.dispatchKey, 'a');

  // Claiming fixes the lines at 2 Gulab Jamun and 1 Rasmalai. The Water Bottle that follows
  // therefore gets a ticket of its own lines only.
  await claim(newer!.dispatchKey, 'a');
  await guestAdds('Water Bottle');
  await report(newer!._id, 'success');
  const rest = await pending(`?orderId=${orderId}`);
  // The older ticket is empty because the newer one printed its lines, yet it stays open until a
  // device reports it as superseded.
  expect(rest.map(contentOf)).toEqual(['1 Water Bottle', '']);
  await report(older!._id, 'fail', { failureReason: 'SUPERSEDED_BY_NEWER_ADD' });
  expect(await pending(`?orderId=${orderId}`)).toHaveLength(1);
  expect(announced).toEqual([['2 Gulab Jamun'], ['2 Gulab Jamun', '1 Rasmalai'], ['1 Water Bottle']]);
});

test('a ticket keeps what it held when it was claimed', async () => {
  await holdUnprinted();
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
  const [older] = await pending(`?orderId=${orderId}`);
  await claim(older!.dispatchKey, 'a');
  await guestAdds('Rasmalai');
  const [newer] = await pending(`?orderId=${orderId}`);
  // Device a holds the Gulab Jamun at this point, so b's claim fixes the newer ticket at 1
  // Rasmalai. The failure that follows doesn't widen it, and the Gulab Jamun remains on the older
  // ticket.
  await claim(newer!.dispatchKey, 'b');
  await report(older!._id, 'fail');
  await report(newer!._id, 'success');
  // The newer ticket was printed without these, though nobody printed them elsewhere.
  expect((await pending(`?orderId=${orderId}`)).map(contentOf)).toEqual(['2 Gulab Jamun']);
});

test('an order that ends early takes its tickets along', async () => {
  const waiting = seedId('orders', 1049);
  const cancel = (id: string) => bench.as(6).put(`/orders/${id}/status`, { status: 'cancelled' });
  await cancel(waiting);
  expect(await pending()).toEqual([]);
  // The cancel ticket names the two dishes of the order but not the Gulab Jamun, which staff had
  // not accepted yet.
  await cancel(orderId);
  expect((await pending()).map((job) => [job.kotType, contentOf(job)])).toEqual([
    ['CANCEL', '1 Chicken Biryani, 1 Chicken Seekh Kebab'],
  ]);
});

test('a new printer brings nothing that was eaten long ago', async () => {
  const [job] = await pending();
  await bench.as(5).put(`/orders/${seedId('orders', 1049)}/mark-paid`, { paymentMethod: 'cash' });
  expect(await pending()).toHaveLength(1);
  // Payment alone doesn't hide the ticket: it must also be more than 30 minutes old. It is still
  // open then, so the unprinted list goes on showing it.
  await advance(31 * 60);
  expect(await pending()).toEqual([]);
  expect((await bench.as(5).get('/print-jobs/unprinted')).body.data).toMatchObject([{ _id: job!._id }]);
  // Those who have not paid may still wait for their food.
  await bench.as(6).put(`/orders/${orderId}/status`, { status: 'confirmed', acceptGuestQrAddOns: true });
  await advance(31 * 60);
  expect(await pending()).toHaveLength(1);
});

test('what nobody prints is announced again, and given up after 4 hours', async () => {
  // Repeats run when the clock ticks. Each ticket counts those already sent, so a tick with
  // nothing newly due stays silent.
  bench.world.onTick(() => repeatUnprinted(bench.world));
  const [job] = await pending();
  // Gets the seeded ticket out of the way, so that the repeats below come from the add-on alone.
  await report(job!._id, 'success');
  await guestAdds('Rasmalai');
  const repeatsAfter = async (seconds: number) => {
    // Emptied before each jump, so the result holds just the events of that jump.
    told = [];
    await advance(seconds);
    return told;
  };
  expect(await repeatsAfter(29)).toEqual([]);
  expect(await repeatsAfter(1)).toEqual(['qrKotJobReady']);
  expect(await repeatsAfter(59)).toEqual([]);
  expect(await repeatsAfter(1)).toEqual(['qrKotJobReady']);
  // The ticket's age is now 30 + 60 + 180 = 270 seconds, and `repeatsDue` gives 2 + (270 - 90) /
  // 180 = 3, one more than before.
  expect(await repeatsAfter(180)).toEqual(['qrKotJobReady']);
  const [stuck] = (await bench.as(5).get('/print-jobs/stuck')).body.data;
  expect(stuck).toMatchObject({ waitingSeconds: 270, kotType: 'ADD', tableName: 'T9' });
  // Past 4 hours the next look at the open tickets closes this one, so no device is offered it
  // again.
  await advance(4 * 3600);
  expect(await pending()).toEqual([]);
});
