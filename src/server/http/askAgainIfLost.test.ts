import { askAgainIfLost } from './askAgainIfLost';

const LATE = { code: 'ECONNABORTED' };

it.each([
  ['an answer', [{ done: 1 }], [8_000], { done: 1 }],
  ['none in time', [LATE, { done: 2 }], [8_000, 8_000], { done: 2 }],
  ['never any', [LATE, LATE, LATE], [8_000, 8_000, 30_000], LATE],
  ['a refusal', [{ response: { status: 409 } }], [8_000], { response: { status: 409 } }],
  ['a sign-out meanwhile', [{ code: 'ERR_CANCELED' }], [8_000], { code: 'ERR_CANCELED' }],
])('after %s', async (_what, replies, waits, end) => {
  const waited: number[] = [];
  const ask = async (timeout: number) => {
    waited.push(timeout);
    const reply = replies[waited.length - 1]!;
    if ('done' in reply) return reply;
    throw reply;
  };
  expect(await askAgainIfLost(ask).catch((error) => error)).toEqual(end);
  expect(waited).toEqual(waits);
});
