/*
 * Checks that one emit reaches each listener even when an earlier one throws or removes itself.
 */
import { events } from './events';

test('every listener hears an event, whatever the others do', () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const heard: number[] = [];
  const name = 'TavolPrinterQueueStatus';
  const broken = events.on(name, () => {
    throw new Error('broken');
  });
  const once = events.on(name, ({ outstanding }) => {
    heard.push(outstanding);
    once.remove();
  });
  const last = events.on(name, ({ outstanding }) => heard.push(outstanding * 10));

  events.emit(name, { busy: true, outstanding: 1 });
  events.emit(name, { busy: true, outstanding: 2 });
  // The first emit adds 1 and 1 * 10; the second finds `once` gone and adds only 2 * 10.
  expect(heard).toEqual([1, 10, 20]);

  for (const subscription of [broken, last]) subscription.remove();
  expect(events.hasListeners(name)).toBe(false);
});
