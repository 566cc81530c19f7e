import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import { membersOf } from '@/utils/serverValues';

type User = AuthUser | null | undefined;

const settingsOf = (user: User) => membersOf(restaurantOf(user)?.settings);

export interface RawMaterialSettings {
  enabled: boolean;
  /** Orders take their ingredients out of the stock. */
  autoDeductOnOrderStart: boolean;
  /** A dish that lacks an ingredient is not sold. */
  autoBlockItems: boolean;
}

export function rawMaterialSettingsFromUser(user: User): RawMaterialSettings {
  const stored = membersOf(settingsOf(user).rawMaterialManagement);
  return {
    enabled: stored.enabled === true,
    autoDeductOnOrderStart: stored.autoDeductOnOrderStart !== false,
    autoBlockItems: stored.autoBlockItems !== false,
  };
}

/** The gate for everything that has to do with raw materials, recipes and purchases. */
export const isRawMaterialManagementEnabled = (user: User) => rawMaterialSettingsFromUser(user).enabled;

/** The stored settings as the inventory screens edit them, unknown fields included. */
export function inventorySettingsFromUser(user: User) {
  const { rawMaterialManagement, autopilot } = settingsOf(user);
  return {
    rawMaterialManagement: {
      autoDeductOnOrderStart: true,
      autoBlockItems: true,
      ...membersOf(rawMaterialManagement),
      enabled: isRawMaterialManagementEnabled(user),
    },
    autopilot: membersOf(autopilot),
  };
}
