import '@/app/startup/connectParts';
import { sandbox } from '@/platform/sandbox';
import { listPendingMutations } from '@/server/offline/mutationStore';
import { kindOf } from '@/server/offline/writeKinds';
import { setCachedUserJson } from '@/server/session/cachedUser';
import { crewApi } from './crew/api';
import { crmAPI } from './customers/api';
import { rawMaterialAPI } from './inventory/api';
import { inventoryMastersAPI } from './inventory/masters/api';
import { menuAPI } from './menu/api';
import { purchaseAPI, purchaseEntryAPI, vendorAPI } from './procurement/api';

/** Whose changes wait under the names of their kinds. */
const APIS = {
  crewApi,
  crmAPI,
  rawMaterialAPI,
  inventoryMastersAPI,
  menuAPI,
  purchaseAPI,
  purchaseEntryAPI,
  vendorAPI,
};

test('each change that may wait on the device has its kind', async () => {
  sandbox.set('network.state', { isConnected: false });
  setCachedUserJson(JSON.stringify({ _id: 'owner', restaurant_id: 'r1' }));
  for (const api of Object.values(APIS)) {
    for (const call of Object.values(api) as ((...args: string[]) => Promise<unknown>)[]) {
      await call('a1', 'b2', 'c3', 'd4').catch(() => undefined);
    }
  }
  const waiting = await listPendingMutations();
  expect(waiting.length).toBeGreaterThan(9);
  const unknown = waiting.filter((write) => !kindOf(write)).map(({ method, url }) => `${method} ${url}`);
  expect(unknown).toEqual([]);
});
