/*
 * Follows guest reviews from the server's list to the owner's phone and back. Complaints are
 * posted as a guest would, one is resolved on the screen, and the server's count must fall by
 * exactly one. Then the code is replaced, and reviews are posted with both the new token and the
 * old one.
 */
import assert from 'node:assert/strict';
import { eventually, journey } from '../harness';

journey('a complaint is dealt with, and a new code replaces the old one', async ({ sandbox, openApp }) => {
  const app = await openApp({ as: 'owner', size: 'smallPhone' });
  const reviews = () => sandbox.control<{ rating: number; status: string }[]>('GET', 'data/reviews');
  const complaints = async () =>
    (await reviews()).filter(({ rating, status }) => rating < 4 && status !== 'RESOLVED').length;
  // Several complaints are needed, so that another one moves up when the first leaves the list.
  for (let guests = 0; guests < 3; guests += 1) {
    await sandbox.control('POST', 'guest/review', { token: 'chandanvela-counter', rating: 1 });
  }
  const before = await complaints();
  await app.tap('Settings');
  await app.tap('Reviews');
  await app.tap('New');
  // After the first tap the complaint leaves the list, and the next one lies under the finger.
  await app.tapTwice(app.page.getByRole('button', { name: 'Mark resolved' }).first(), 450);
  await app.see('Review marked resolved');
  await app.settle();
  assert.equal(await complaints(), before - 1);

  await app.tap('Generate new QR (invalidates old prints)');
  await app.see('Review QR ready');
  await app.tap('Share link');
  const [shared] = await app.device.calls('share.text');
  const { url } = shared!.args[0] as { url: string };
  // The token is the last part of the shared link's path.
  const token = url.split('/').pop();
  await sandbox.control('POST', 'guest/review', { token, rating: 5 });
  await assert.rejects(sandbox.control('POST', 'guest/review', { token: 'chandanvela-counter', rating: 5 }));

  await app.tap('Download QR');
  await eventually(async () => assert.equal((await app.device.calls('share.file')).length, 1));
});
