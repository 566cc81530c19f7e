/*
 * Declares the customer routes: their params, titles, screens and who may open them. Each screen's
 * module is imported by its loader, not together with this table.
 */
import { always, type Gate, type Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { isAdminUser } from '@/server/session/roles';

export type CustomersRoutes = {
  CrmDashboard: undefined;
  /** Any other segment shows all customers. */
  CrmCustomers: { segment?: 'repeat' | 'inactive90' | 'vip' | 'highSpend' | 'new30' } | undefined;
  CrmAddCustomer: undefined;
  /**
   * The customer's id is required, while a caller may leave out the tab.
   */
  CrmCustomerDetail: { customerId: string; tab?: 'overview' | 'orders' | 'timeline' | 'notes' | 'profile' };
};

/**
 * Shared by all the routes below, so a change to who is allowed in applies to each of them.
 */
const gate: Gate = { allows: isAdminUser, title: always('CRM') };

/**
 * The keys are the names that `navigate` uses. Each loader picks a named export, so renaming a
 * screen component means changing it here too.
 */
export const customersRoutes: Routes<CustomersRoutes> = {
  CrmDashboard: {
    title: always('CRM'),
    screen: lazyScreen(async () => (await import('./hub/CrmHubScreen')).CrmHubScreen),
    gate,
  },
  CrmCustomers: {
    title: always('Customers'),
    screen: lazyScreen(async () => (await import('./list/CustomerListScreen')).CustomerListScreen),
    gate,
  },
  CrmAddCustomer: {
    title: always('Add customer'),
    screen: lazyScreen(async () => (await import('./add/AddCustomerScreen')).AddCustomerScreen),
    gate,
  },
  CrmCustomerDetail: {
    title: always('Customer'),
    screen: lazyScreen(async () => (await import('./detail/CustomerDetailScreen')).CustomerDetailScreen),
    gate,
  },
};
