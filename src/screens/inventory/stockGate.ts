import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import type { Gate } from '@/screens/areaRoutes';
import { isAdminUser } from '@/server/session/roles';

/** For admins of a restaurant that counts its ingredients. */
export const stockGate: Gate = {
  allows: (user) => isAdminUser(user) && isRawMaterialManagementEnabled(user),
  title: (t) => t.inventoryHubTitle,
};
