/** Every server call of the app, with the client that sends them. */
export { appAPI } from '@/domain/appUpdate/api';
export { businessDayAPI } from '@/domain/businessDay/api';
export { holdOrderAPI } from '@/domain/holds/api';
export { menuAPI } from '@/domain/menu/api';
export { type OrderStatusOptions, type OrderWriteOptions, orderAPI } from '@/domain/orders/api';
export { kitchenAPI } from '@/domain/printers/api';
export { reportAPI } from '@/domain/reports/api';
export { tableAPI } from '@/domain/tables/api';
export * from '@/server/http';
export { authAPI } from '@/server/session/api';
