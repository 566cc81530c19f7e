import { defineWrites } from '@/server/offline/writeKinds';
import { DELIVERY_SETTINGS, readDeliverySettings, shownDeliverySettings } from './deliverySettings';

defineWrites(
  {
    route: 'PATCH /online-ordering/settings',
    shownIn: ['online-ordering'],
    members: (settings) => ({ settings }),
  },
  {
    route: 'PUT /restaurant/online-ordering',
    shownIn: DELIVERY_SETTINGS,
    read: readDeliverySettings,
    members: shownDeliverySettings,
  },
);
