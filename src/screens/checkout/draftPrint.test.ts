import { fixedRandom } from '@sandbox/core/seeding';
import { openBench } from '@sandbox/testing/bench';
import { Surroundings } from '@/testing/devices/surroundings';
import { Till } from '@/testing/devices/till';

test('the kitchen reads on its early ticket what was typed, and what was typed anew since the last one', async () => {
  const around = new Surroundings(await openBench(), fixedRandom(1));
  const till = new Till(around);
  till.keepSession('ours');
  await till.start();
  await around.calm();
  const cart = till.app.useCartStore.getState();
  const print = async (change: () => void): Promise<unknown> => {
    change();
    void till.app.printDraftKot(till.app.useCartStore.getState().items, null, () => undefined);
    for (let second = 0; second < 5; second++) {
      await around.calm();
      await around.advance(1_000);
    }
    const { notice, dueAt, customerNotes, items } = around.tickets.at(-1)!;
    return [notice, dueAt, customerNotes, ...items.map(({ name }) => name)].filter(Boolean);
  };

  cart.setOrderType('pre-order');
  cart.addItem({ _id: 'dosa', name: 'Dosa', price: 10 });
  cart.setScheduledAt('2026-03-06T10:00:00');
  cart.setPreOrderFulfillmentDetails({ fulfillmentNotes: 'Birthday' });
  const friday = 'Fri, 6 Mar, 10:00 am';
  const [again, replaced] = ['PRINTED AGAIN', 'REPLACES THE EARLIER TICKET'];
  expect(await print(() => undefined)).toEqual([friday, 'Birthday', 'Dosa']);
  expect(await print(() => undefined)).toEqual([again, friday, 'Birthday', 'Dosa']);
  const typeNote = () => cart.setOrderNotes('Nut allergy');
  expect(await print(typeNote)).toEqual([replaced, friday, 'Nut allergy\nBirthday', 'Dosa']);
  const addTea = () => cart.addItem({ _id: 'tea', name: 'Tea', price: 10 });
  expect(await print(addTea)).toEqual([friday, 'Nut allergy\nBirthday', 'Tea']);
  // The guest is here already.
  const cookNow = () => cart.setOrderType('counter');
  expect(await print(cookNow)).toEqual([replaced, 'Nut allergy\nBirthday', 'Dosa', 'Tea']);
});
