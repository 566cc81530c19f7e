import { inventorySettingsFromUser, rawMaterialSettingsFromUser } from '@/domain/restaurant/settings';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import { getPosOrderStockFlags } from './stockFlags';

const userWith = (rawMaterialManagement: object) =>
  ({ restaurant: { settings: { rawMaterialManagement } } }) as AuthUser;

test.each<[object | null, string | null]>([
  [null, null],
  [{ restaurant_id: ' ', restaurantId: ' r2 ' }, 'r2'],
  [{ restaurant: ' r3 ' }, 'r3'],
  [{ restaurant: ' ' }, null],
  [{ restaurant: { id: 17 } }, '17'],
  [{ restaurant: {} }, null],
])('the restaurant of %j is %p', (user, id) => {
  expect(getRestaurantId(user as AuthUser | null)).toBe(id);
});

test('raw materials are kept only when the restaurant says so; the rest is on unless it is off', () => {
  const off = { enabled: false, autoDeductOnOrderStart: true, autoBlockItems: true };
  expect(rawMaterialSettingsFromUser({ restaurant: 'r1' })).toEqual(off);
  const stored = { enabled: 'true', autoBlockItems: false, dhabaMode: true };
  expect(rawMaterialSettingsFromUser(userWith(stored))).toEqual({ ...off, autoBlockItems: false });
  expect(inventorySettingsFromUser(userWith(stored))).toEqual({
    rawMaterialManagement: { ...off, autoBlockItems: false, dhabaMode: true },
    autopilot: {},
  });
});

test.each([
  [true, true, false],
  [true, false, true],
  [false, true, true],
])('raw materials %p, deduction on this device %p: orders skip it %p', (enabled, isOn, skips) => {
  useAuthStore.setState({ user: userWith({ enabled }) });
  usePosSettingsStore.getState().setStockDeductionEnabled(isOn);
  expect(getPosOrderStockFlags()).toEqual({ skipStockDeduction: skips });
});
